import type { AssociatedDoctor, ListedFacts } from '../model/associated-doctor';
import type { DirectoryDoctor } from '../model/directory-doctor';
import { DataVisibility, type Share } from '../model/share';

/** Returns a new connection to a doctor from the directory, in the form that the server takes. */
export const newShare = (doctor: DirectoryDoctor): Share => ({
  dataVisibilityType: DataVisibility.All,
  startDate: null,
  endDate: null,
  visible: true,
  profileVisible: true,
  associatedDoctor: {
    doctorId: doctor.doctorId,
    doctorName: doctor.name,
    doctorInstitution: doctor.institution,
    doctorSpecialty: doctor.specialty,
    doctorCustomSpecialty: doctor.customSpecialty,
    doctorAbout: doctor.about,
    doctorTitle: doctor.title,
    doctorApproved: doctor.approved,
    doctorProfileImage: doctor.profileImage,
    doctorProfileImageId: doctor.profileImageId,
    doctorExperience: doctor.experience,
    doctorLocation: doctor.location,
    doctorCityName: doctor.cityName,
    doctorWebsite: doctor.website,
    doctorBookingSite: doctor.bookingSite,
    doctorLanguages: doctor.languages,
    doctorConnectApproval: doctor.connectApproval,
    doctorAwayMode: doctor.awayMode,
    doctorResponseType: doctor.responseType,
    dateCreated: new Date().toISOString(),
    doctorPrices: doctor.prices,
    doctorPrepaymentType: doctor.prepaymentType,
    doctorPrepaymentSetting: doctor.prepaymentSetting,
    doctorSubscriptionSetting: doctor.subscriptionSetting,
    doctorPatientSetting: doctor.patientSetting,
    doctorDepositPrice: doctor.depositPrice,
    doctorRatingScore: doctor.ratingScore,
    doctorAcceptedVouchers: doctor.acceptedVouchers,
    isHospital: doctor.isHospital,
    parentHospitalId: doctor.parentHospitalId,
    parentHospitalName: doctor.parentHospitalName,
    doctorHasAssistant: doctor.hasAssistant,
    doctorProtocols: doctor.protocols,
    doctorAssets: doctor.assets,
    // These two fields must keep their names, because the server expects them in a new connection.
    fieldsWhite: doctor.doctorFieldsWhite ?? doctor.fieldsWhite ?? {},
    doctorOrdavioProfileFields: doctor.ordavioProfileFields ?? {},
    // All fields of `AssociatedDoctor` are optional, so only `Record` makes the compiler report a missing field.
  } satisfies AssociatedDoctor & Record<keyof ListedFacts, unknown>,
});
