import { type InjectionKey, inject } from 'vue';
import type { Services } from './services';

export const servicesKey: InjectionKey<Services> = Symbol('services');

/** Returns the services. Only for widgets without a view model, such as a person's picture. Screens get the services
 *  through their view model. */
export const useServices = (): Services => inject(servicesKey)!;
