import '@fontsource-variable/inter/wght.css';
import '../shell/theme.css';
import { startViewer } from '../documents/viewer/start-viewer';

// The phone's application also opens the site's page, where it can't reach its own.
startViewer(document.body.dataset.place === 'phone' || location.search === '?isPhoneGap=true');
