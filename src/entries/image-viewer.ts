import '@fontsource-variable/inter/wght.css';
import '../shell/theme.css';
import { startViewer } from '../documents/viewer/start-viewer';

startViewer(document.body.dataset.place === 'phone');
