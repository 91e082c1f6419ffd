/** The first view of the section in one file: on most visits it is the first thing to arrive. */

export { default } from './SearchSectionScreen.vue';
export { SearchLandingViewModel } from './search-landing-view-model';
