import type { Services } from '../../shell/services';

/** Loads the code for vouchers. Resolves with a function that opens their screens. */
export async function loadVouchers(services: Services): Promise<() => Promise<void>> {
  const [{ VoucherNavigator }] = await Promise.all([
    import('./voucher-navigator'),
    services.featureParts.ready('payments'),
  ]);
  return async () => {
    await services.navigation.delayHandler();
    new VoucherNavigator(services).navigateToVoucher();
  };
}
