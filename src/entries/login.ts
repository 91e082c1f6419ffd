import './styles';
import { startSignIn } from '../signin';
import { reportFonts, startOverlay } from './start-overlay';

startSignIn(document.querySelector('#app')!);
startOverlay.appLoaded();
reportFonts();
