import type { InjectionKey } from 'vue';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';

/** For the widgets of a protocol's layout. */
export const openProtocolKey: InjectionKey<BaseShowProtocolViewModel> = Symbol('openProtocol');
