import { defineAsyncComponent } from 'vue';

/** Shows markup that arrives as text, bound to a view model: `<server-markup :markup="texts.consultationPeriodEnd" :vm="vm" />`.
 *  Few pages need it, so it comes with the first that does. */
export const ServerMarkup = defineAsyncComponent(() => import('./MarkupView.vue'));
