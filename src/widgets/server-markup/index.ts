import { defineAsyncComponent } from 'vue';

/** Shows markup from the service's developers, never from users: it runs as code. Works only on the home page. */
export const ServerMarkup = defineAsyncComponent(() => import('./MarkupView.vue'));
