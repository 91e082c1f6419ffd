/*
 * Declares the views of the doctors' screens, each of which ties an id from `DoctorViewIds` to the
 * selector of an element, a function that loads the screen and a transition. The first three share
 * one screen and differ in id and element, so they stay separate views. Screens are named by
 * import functions, which keeps their code out of this module's own loading. The array at the end
 * gathers the views for registration, so a view added here has to be added there too.
 */
import { defineView } from '../shell/navigation/view-service';

/** Ids of the doctors' views, by the names that scripts of clinics use. */
export const DoctorViewIds = {
  doctorDetails: Symbol('doctorDetails'),
  doctorPreview: Symbol('doctorPreview'),
  doctorFoundVerified: Symbol('doctorFoundVerified'),
  hospitalDetails: Symbol('hospitalDetails'),
  addDoctor: Symbol('addDoctor'),
  addDoctorRequest: Symbol('addDoctorRequest'),
  shareData: Symbol('shareData'),
  verifiedDoctorDetails: Symbol('verifiedDoctorDetails'),
  doctorSubscription: Symbol('doctorSubscription'),
  onlyVisitedHelp: Symbol('onlyVisitedHelp'),
  ratingsView: Symbol('ratingsView'),
  doctorsList: Symbol('doctorsList'),
} as const;

/**
 * Shared by the three views below. The import starts when the function is called and not when this
 * module loads; further calls resolve with the same module, so the screen's code is evaluated
 * once.
 */
const detailsScreen = () => import('./details/DoctorDetailsScreen.vue');

/** Page of one of the patient's doctors. */
export const doctorDetailsView = defineView({
  viewId: DoctorViewIds.doctorDetails,
  elementId: '#doctor-details',
  screen: detailsScreen,
  transition: 'slide:left',
});

/** Page of a doctor that was opened from another screen, such as a conversation. */
export const doctorPreviewView = defineView({
  viewId: DoctorViewIds.doctorPreview,
  elementId: '#doctor-preview',
  screen: detailsScreen,
  transition: 'slide:left',
});

/** Page of a doctor from the directory. */
export const doctorFoundVerifiedView = defineView({
  viewId: DoctorViewIds.doctorFoundVerified,
  elementId: '#found-verified-doctor',
  screen: detailsScreen,
  transition: 'slide:left',
});

/**
 * Id and element are named differently from this constant and its screen. Scripts of clinics use
 * the key `verifiedDoctorDetails`, so renaming it to match would break them.
 */
export const consultationPriceView = defineView({
  viewId: DoctorViewIds.verifiedDoctorDetails,
  elementId: '#verified-doctor-detail',
  // The path is written out as a literal, here and in the loaders below, so that a bundler can
  // find the screen and split it off.
  screen: () => import('./details/ConsultationPriceScreen.vue'),
  transition: 'slide:left',
});

export const onlyVisitedHelpView = defineView({
  viewId: DoctorViewIds.onlyVisitedHelp,
  elementId: '#only-visited-help',
  screen: () => import('./details/OnlyVisitedHelpScreen.vue'),
  transition: 'slide:left',
});

export const addDoctorView = defineView({
  viewId: DoctorViewIds.addDoctor,
  elementId: '#add-doctor',
  screen: () => import('./adding/AddDoctorScreen.vue'),
  transition: 'slide:left',
});

export const addDoctorRequestView = defineView({
  viewId: DoctorViewIds.addDoctorRequest,
  elementId: '#add-doctor-request',
  screen: () => import('./adding/AddDoctorRequestScreen.vue'),
  transition: 'slide:left',
});

export const shareDataView = defineView({
  viewId: DoctorViewIds.shareData,
  elementId: '#share-data',
  screen: () => import('./sharing/ShareDataScreen.vue'),
  transition: 'slide:left',
});

export const hospitalDetailsView = defineView({
  viewId: DoctorViewIds.hospitalDetails,
  elementId: '#hospital-details',
  screen: () => import('./hospital/HospitalDetailsScreen.vue'),
  transition: 'slide:left',
});

export const ratingsView = defineView({
  viewId: DoctorViewIds.ratingsView,
  elementId: '#doctor-ratings',
  screen: () => import('./ratings/DoctorRatingsScreen.vue'),
  transition: 'slide:left',
});

export const doctorSubscriptionView = defineView({
  viewId: DoctorViewIds.doctorSubscription,
  elementId: '#verified-doctor-subscription',
  screen: () => import('./subscription/DoctorSubscriptionScreen.vue'),
  transition: 'slide:left',
});

/**
 * The selector can't be derived from the id: `doctorsList` goes with `#profile-doctors`. Change
 * either one on its own.
 */
export const doctorsListView = defineView({
  viewId: DoctorViewIds.doctorsList,
  elementId: '#profile-doctors',
  screen: () => import('./list/DoctorsListScreen.vue'),
  transition: 'slide:left',
});

/** All views of doctors, to be registered at the start. */
export const doctorViews = [
  doctorDetailsView,
  doctorPreviewView,
  doctorFoundVerifiedView,
  consultationPriceView,
  onlyVisitedHelpView,
  addDoctorView,
  addDoctorRequestView,
  shareDataView,
  hospitalDetailsView,
  ratingsView,
  doctorSubscriptionView,
  doctorsListView,
];
