import './styles.css';
import '../signin/page/frame.css';
import { h } from 'vue';
import { config } from '../config';
import { adjustNomenclature, publishSignInLists, texts } from '../localization';
import { PrivateKeyStore } from '../platform/private-key/private-key-store';
import { openStorage } from '../platform/storage/open-storage';
import { watchAddresses } from '../shell/helpers/email';
import { untilStartIsOver } from '../shell/helpers/later';
import { markPhone } from '../shell/helpers/phone-marks';
import { NewVersion } from '../shell/new-version/new-version';
import { installErrorHooks } from '../shell/reports/error-hooks';
import { stored } from '../shell/storage/keys';
import { completePageValues, createPageServices, leadHome, pageValues, startPage } from '../signin';
import { loadEssentials } from '../signin/essentials';
import MessageHost from '../signin/page/MessageHost.vue';
import SiteHeader from '../signin/page/SiteHeader.vue';
import { drawApplication } from '../toolkit/draw-application';
import { publishSignInNames } from './public-names/sign-in';
import { fetchFont, startOverlay, wholePage } from './start-overlay';

await wholePage();
const isStorageKept = openStorage();
void fetchFont(texts.search);
const privateKeys = new PrivateKeyStore();
await privateKeys.open();
await leadHome(privateKeys);
completePageValues();
adjustNomenclature();
if (config.isWhiteLabel) document.title = config.clientConfig.productName;
document.body.classList.add('sign-in-page');
document.body.classList.toggle('desktop-browser', pageValues.isDesktopApp);
// Set on every device, because clinics' styles expect this class.
document.body.classList.add('android-app');
// Stores why the user has come, such as "book", because the page that opens after the sign-in needs to know.
if (config.vemoraStartMode) stored.vemoraStartMode.write(config.vemoraStartMode);

// Removes the keys of the previous user before somebody signs in.
privateKeys.clear();
stored.appInfo.remove();

const services = createPageServices(privateKeys);
if (!pageValues.isDesktopApp) markPhone(services.nativeShell);
installErrorHooks(services);
watchAddresses();
await publishSignInNames(services);

// A reload would lose what the user has typed. So the update to a new version waits while a field has been changed.
const isEntered = ({ defaultValue, value }: HTMLInputElement) => value !== defaultValue;
if (!services.page.isNativeShell)
  new NewVersion(() => [...document.querySelectorAll('input')].some(isEntered)).follow();

const element = document.querySelector('#app')!;
drawApplication(services.app, element, [() => h(SiteHeader, { services }), () => h(MessageHost, { services })]);
await startPage(services, element);
startOverlay.appLoaded();
if (!isStorageKept) services.messages.showMessage(texts.keyNotKeptMessage);

// Publishes the lists of telephone codes and time zones last: no first screen needs them, but a clinic's scripts may
// read them.
void untilStartIsOver().then(() => {
  publishSignInLists();
  // Errors are ignored, because whatever is missing is loaded again when it is needed.
  Promise.all([services.navigation.loadAll(), loadEssentials()]).catch(() => undefined);
});
