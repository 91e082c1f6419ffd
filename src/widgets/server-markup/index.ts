import { defineAsyncComponent } from 'vue';

/** Shows markup that the service's developers wrote, bound to a view model: screens of care protocols, templates of
 *  editions, texts with bindings. `<server-markup :markup="texts.consultationPeriodEnd" :vm="vm" />`
 *  It brings Vue's compiler along, and only the home page may run what that makes. */
export const ServerMarkup = defineAsyncComponent(() => import('./MarkupView.vue'));
