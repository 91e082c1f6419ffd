import { defineAsyncComponent } from 'vue';

/** Shows markup from the service's developers, bound to a view model. Used for screens of care protocols, templates of
 *  clinics, and texts with bindings. Example: `<server-markup :markup="texts.consultationPeriodEnd" :vm="vm" />`.
 *  Loaded lazily, because it contains Vue's compiler. Works only on the home page: compiled markup needs `eval`, which
 *  the security policy of other pages forbids. */
export const ServerMarkup = defineAsyncComponent(() => import('./MarkupView.vue'));
