/*
 * Describes the screens of care protocols to the view service. Each view joins an id, the selector
 * of its element and a function that imports its screen, so the screen's code is requested only
 * when that function is called. `registerDoctors` hands the whole list to the view service, and
 * the ids are also collected by name.
 */
import { defineView } from '../../shell/navigation/view-service';

/** catalogue of all care protocols */
export const selectProtocolView = defineView({
  viewId: Symbol('selectProtocol'),
  elementId: '#select-protocol',
  screen: () => import('./catalogue/SelectProtocolScreen.vue'),
  transition: 'slide:left',
});

export const protocolInfoView = defineView({
  viewId: Symbol('protocolInfo'),
  elementId: '#protocol-info',
  screen: () => import('./catalogue/ProtocolInfoScreen.vue'),
  transition: 'slide:left',
});

export const protocolProviderView = defineView({
  viewId: Symbol('protocolProvider'),
  elementId: '#protocol-provider',
  screen: () => import('./catalogue/ProtocolProviderScreen.vue'),
  transition: 'slide:left',
});

export const showProtocolView = defineView({
  viewId: Symbol('showProtocol'),
  elementId: '#show-protocol',
  screen: () => import('./show/ShowProtocolScreen.vue'),
  transition: 'slide:left',
});

/** pages of a protocol that are shown one after another */
export const protocolPagesView = defineView({
  viewId: Symbol('protocolPages'),
  elementId: '#protocol-pages',
  screen: () => import('./pages/ProtocolPagesScreen.vue'),
  transition: 'slide:left',
});

/**
 * A new view has to be added here too, because `registerDoctors` registers only the views in this
 * list. Scripts find it only if `protocolViewIds` names it as well.
 */
export const protocolViews = [
  selectProtocolView,
  protocolInfoView,
  protocolProviderView,
  showProtocolView,
  protocolPagesView,
];

/** Ids of the views by the names that scripts of clinics use. */
export const protocolViewIds = {
  selectProtocol: selectProtocolView.viewId,
  protocolInfo: protocolInfoView.viewId,
  protocolProvider: protocolProviderView.viewId,
  showProtocol: showProtocolView.viewId,
  protocolPages: protocolPagesView.viewId,
};
