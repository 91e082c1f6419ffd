import { defineAsyncComponent } from 'vue';

/** Shows markup from the service's developers, bound to a view model: screens of care protocols, templates of clinics,
 *  texts with bindings. Example: `<server-markup :markup="texts.consultationPeriodEnd" :vm="vm" />`. Loaded lazily,
 *  because it contains Vue's compiler. Only the home page allows the code that this creates. */
export const ServerMarkup = defineAsyncComponent(() => import('./MarkupView.vue'));
