import type { InjectionKey } from 'vue';
import type { BaseShowProtocolViewModel } from '../engine/base-show-protocol-view-model';

/** Key by which widgets in a protocol's layout get its view model. */
export const openProtocolKey: InjectionKey<BaseShowProtocolViewModel> = Symbol('openProtocol');
