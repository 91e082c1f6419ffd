import '@fontsource-variable/inter/wght.css';
import '../shell/theme.css';
import { startViewer } from '../documents/viewer/start-viewer';

// The phone's application also opens this page from the site, if it can't open its own copy.
startViewer(document.body.dataset.place === 'phone' || location.search === '?isPhoneGap=true');
