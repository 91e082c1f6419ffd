/*
 * Registers the screens for conclusions and for orders at the pharmacy. Each entry joins an id,
 * the selector of an element and a function that imports the Vue component, so a component is
 * loaded when its function is called and not together with this module.
 */
import { defineView } from '../../shell/navigation/view-service';

/**
 * Each `Symbol()` call makes a unique id, even for equal descriptions. Compare ids through these
 * objects, never through a newly made symbol.
 */
export const DiagnosisViews = {
  diagnosisPreview: defineView({
    viewId: Symbol('diagnosisPreview'),
    elementId: '#diagnosis-preview',
    screen: () => import('./DiagnosisScreen.vue'),
    transition: 'slide:left',
  }),
  treatmentPlanPreview: defineView({
    viewId: Symbol('treatmentPlanPreview'),
    elementId: '#treatment-plan-preview',
    screen: () => import('./TreatmentPlanScreen.vue'),
    transition: 'slide:left',
  }),
  atPharmacy: defineView({
    viewId: Symbol('atPharmacy'),
    elementId: '#at-pharmacy',
    screen: () => import('./AtPharmacyScreen.vue'),
    transition: 'slide:left',
  }),
  prescription: defineView({
    viewId: Symbol('prescription'),
    elementId: '#prescription',
    screen: () => import('./prescription/PrescriptionScreen.vue'),
    transition: 'slide:left',
  }),
  getPrescriptionView: defineView({
    viewId: Symbol('getPrescriptionView'),
    elementId: '#get-prescription',
    screen: () => import('./prescription/GetPrescriptionScreen.vue'),
    transition: 'slide:left',
  }),
};

/**
 * `SendToPharmacyFlow` opens the help first and then the form. It also compares the current view
 * with the form's `viewId` before it opens the conversation.
 */
export const PharmacyViews = {
  pharmacyHelpView: defineView({
    viewId: Symbol('pharmacyHelpView'),
    elementId: '#pharmacy-help',
    screen: () => import('./pharmacy/PharmacyHelpScreen.vue'),
    transition: 'slide:left',
  }),
  sendToPharmacyView: defineView({
    viewId: Symbol('sendToPharmacyView'),
    elementId: '#send-to-pharmacy',
    screen: () => import('./pharmacy/SendToPharmacyScreen.vue'),
    transition: 'slide:left',
  }),
};
