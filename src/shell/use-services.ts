import { type InjectionKey, inject } from 'vue';
import type { Services } from './services';

export const servicesKey: InjectionKey<Services> = Symbol('services');

/** For widgets that work by themselves wherever they stand, such as a person's picture. Screens have a view model. */
export const useServices = (): Services => inject(servicesKey)!;
