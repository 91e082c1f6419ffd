import { type FunctionalComponent, h } from 'vue';
import type { ShellServices } from '../services';
import DialogHost from './DialogHost.vue';
import { Dialogs, type Surroundings } from './dialogs';
import { LoadingTool } from './loading-tool';
import { OpenLinkService } from './open-link-service';
import { OverscrollGuard } from './overscroll-guard';
import { PopupService } from './popup-service';
import { WindowService } from './window-service';

/** Gives a page all that it needs to speak to the user, and answers the component that draws it. */
export function addDialogs(services: ShellServices & Surroundings): FunctionalComponent {
  services.windowService = new WindowService();
  services.popupService = new PopupService(services);
  services.preventOverscroll = new OverscrollGuard();
  services.openLinkService = new OpenLinkService(services);
  services.loadingTool = new LoadingTool(services);
  services.dialogs = new Dialogs(services);
  return () => h(DialogHost, { services });
}
