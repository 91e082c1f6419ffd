import '@fontsource-variable/inter/wght.css';
import '../shell/theme.css';
import { startViewer } from '../documents/viewer/start-viewer';

// The phone's application opens this page from its own files or, with "?isPhoneGap=true", from the site.
startViewer(document.body.dataset.place === 'phone' || location.search === '?isPhoneGap=true');
