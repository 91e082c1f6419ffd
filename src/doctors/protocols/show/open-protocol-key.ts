import type { InjectionKey } from 'vue';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';

/** Key by which the widgets in a protocol's layout get the view model of the open protocol. */
export const openProtocolKey: InjectionKey<BaseShowProtocolViewModel> = Symbol('openProtocol');
