// Shows every control in its states: `npm run dev`, then /workbench.html.
// To add a control, write `Name.bench.vue` beside it.
import '../entries/styles.css';
import { IonicVue } from '@ionic/vue';
import { createApp } from 'vue';
import { config } from '../config';
import { guardSecondPresses } from '../toolkit/second-press';
import { languages } from './languages';
import WorkbenchPage from './WorkbenchPage.vue';

const asked = new URLSearchParams(location.search).get('language');
const language = languages.find(({ id }) => id === asked) ?? languages[0]!;
document.documentElement.lang = language.id;

// Installs the texts before anything else runs, as on every page.
await language.install();
// "?desktop" shows the controls as in the desktop version.
config.isDesktopApp = new URLSearchParams(location.search).has('desktop');
guardSecondPresses();
createApp(WorkbenchPage, { language: language.id }).use(IonicVue, { mode: 'ios', inputShims: false }).mount('#app');
