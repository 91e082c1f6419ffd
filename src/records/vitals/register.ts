/*
 * Makes the vital signs known to the application: their services, views, module and profile row.
 * The services load later, on demand, while the rest is registered at once.
 */
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { addVitalViews, sharedVitalsView, vitalDetailsView, vitalsView } from './views';
import { VitalsModule } from './vitals-module';

const heart = 'M12 21.2C5.6 16.6 2.2 13 2.2 8.9a5.3 5.3 0 0 1 9.8-2.9 5.3 5.3 0 0 1 9.8 2.9c0 4.1-3.4 7.7-9.8 12.3z';

export function registerVitals(services: Services): void {
  const { appState, featureParts, moduleService, profileRows, reports, viewService } = services;
  featureParts.add('vitals', {
    needs: ['profile'],
    // Resolves to the factory itself, without calling it.
    load: async () => (await import('./services')).createVitalServices,
  });
  viewService.registerViews([vitalsView, sharedVitalsView, vitalDetailsView, ...Object.values(addVitalViews)]);
  // Connects the phone's health store. The event "permissions" comes only on phones, each time that a section opens.
  const connectHealthStore = async () => {
    // If this fails, no permissions are requested.
    await featureParts.ready('vitals');
    await services.healthKitBridge.requestPermissions();
  };
  // Nothing awaits this handler, so a failure has to be caught here.
  appState.bind('permissions', () => void connectHealthStore().catch((error) => reports.trackError(error)));
  const vitals = new VitalsModule(services);
  // `publishVitalNames` looks the module up by this name, so it has to run later.
  moduleService.register('vitals', vitals);
  profileRows.push({
    name: 'vitals',
    text: texts.vitals,
    icon: heart,
    group: 'person',
    order: 10,
    open: () => vitals.openList(),
  });
}
