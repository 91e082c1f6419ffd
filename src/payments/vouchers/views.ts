/*
 * Defines the voucher screens. Their ids are unique symbols, so other code can match them only
 * through these constants.
 */
import { defineView } from '../../shell/navigation/view-service';

export const enterVoucherView = defineView({
  viewId: Symbol('enterVoucher'),
  elementId: '#enter-voucher',
  screen: () => import('./EnterVoucherScreen.vue'),
  transition: 'slide:left',
});

export const userVoucherView = defineView({
  viewId: Symbol('userVoucher'),
  elementId: '#user-voucher',
  screen: () => import('./UserVoucherScreen.vue'),
  transition: 'slide:left',
});
