import { defineView } from '../../shell/navigation/view-service';
import type { VitalName } from './model/vital';

export const vitalsView = defineView({
  viewId: 'vitals',
  elementId: '#tabstrip-profile-vitals',
  screen: () => import('./list/VitalsScreen.vue'),
  transition: 'slide:left',
  hasTabStrip: true,
});

/** The same view for people who read a shared record. The word after "#tabstrip-" in `elementId` is the name of the
 *  section. So this view is a section of its own, "vitals", while the normal view belongs to the section "profile". */
export const sharedVitalsView: typeof vitalsView = {
  ...vitalsView,
  viewId: 'shared-vitals',
  elementId: '#tabstrip-vitals',
};

export const vitalDetailsView = defineView({
  viewId: 'vital-details',
  elementId: '#vital-details',
  screen: () => import('./details/VitalDetailsScreen.vue'),
  transition: 'slide:left',
});

const addView = (name: string) =>
  defineView({
    viewId: `add-${name}`,
    elementId: `#add-${name}`,
    screen: () => import('./add/AddVitalScreen.vue'),
    transition: 'overlay:up',
  });

/** Views for new readings. There is none for the body mass index, because that is calculated. */
export const addVitalViews: Record<Exclude<VitalName, 'bodyMassIndex'>, ReturnType<typeof addView>> = {
  bodyTemperature: addView('body-temperature'),
  pulseRate: addView('pulse-rate'),
  bloodPressure: addView('blood-pressure'),
  bloodGlucose: addView('blood-glucose'),
  respiratoryRate: addView('respiratory-rate'),
  weight: addView('weight'),
};
