import type { Services } from '../../shell/services';

/** Answers the function that opens the screens of vouchers, once their code is there. */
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
