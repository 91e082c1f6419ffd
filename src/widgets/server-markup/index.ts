import { defineAsyncComponent } from 'vue';

/** Shows markup that the service's developers have written. Never pass text from users, because the markup runs as
 *  code. This works only on the application's main HTML page, `home`, because the other pages forbid code that is
 *  compiled in the browser. */
export const ServerMarkup = defineAsyncComponent(() => import('./MarkupView.vue'));
