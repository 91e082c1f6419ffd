import { config } from '../../config';
import type { Services } from '../../shell/services';
import type { Voucher } from '../model/payment-settings';
import { EnterVoucherViewModel } from './enter-voucher-view-model';
import { UserVoucherViewModel } from './user-voucher-view-model';
import { enterVoucherView, userVoucherView } from './views';

/** Opens the screens of vouchers: the patient's own voucher, and the form for a new code. */
export class VoucherNavigator {
  /** The patient's voucher, even if it can't be used any more. */
  voucher?: Voucher;

  constructor(private readonly services: Services) {
    this.voucher = services.voucherService.GetVoucher();
  }

  navigateToVoucher(): void {
    if (this.voucher) this.#showUserVoucher();
    else this.#showEnterVoucher();
  }

  #showEnterVoucher(): void {
    const viewModel = new EnterVoucherViewModel(this.services);
    viewModel.bind('addVoucher', ({ code }) => void this.#addCode(viewModel, code));
    viewModel.bind('learnMore', () => this.#openHelp());
    this.services.viewService.navigateToView(enterVoucherView, viewModel);
  }

  /** Shows the patient's voucher. Without `voucher`, the current one is loaded from the service. */
  #showUserVoucher(voucher?: Voucher): void {
    const { viewService, voucherService } = this.services;
    const viewModel = new UserVoucherViewModel();
    viewModel.bind('addNew', () => this.#showEnterVoucher());
    viewModel.bind('learnMore', () => this.#openHelp());
    viewService.navigateToView(userVoucherView, viewModel);
    if (voucher) {
      viewModel.setVoucher(voucher);
      return;
    }
    const refresh = voucherService.Refresh().then((reply) => {
      // If the patient has added another voucher in the meantime, `viewModel` already shows it, and keeps it.
      if (reply.voucher && !viewModel.code) viewModel.setVoucher(reply.voucher);
    });
    viewService.showLoading(userVoucherView, refresh);
  }

  #addCode(viewModel: EnterVoucherViewModel, code: string): Promise<void> {
    const { loadingTool, voucherService } = this.services;
    return viewModel.submit(async () => {
      const claim = voucherService.ClaimVoucher(code);
      loadingTool.guardSlowRead(claim);
      const voucher = await claim;
      if (voucher) await this.#showClaimed(viewModel, voucher);
      else viewModel.refuseUsed(Boolean(voucherService.GetVoucher()?.expired));
    });
  }

  /** Shows the voucher that the patient has added in `form`. Opens no new screen if the patient has left `form`. */
  async #showClaimed(form: EnterVoucherViewModel, voucher: Voucher): Promise<void> {
    const { navigation, viewService } = this.services;
    this.voucher = voucher;
    const isAwaited = viewService.leave(form);
    if (isAwaited) await navigation.waitForCurrentView();
    if (viewService.isBound(userVoucherView)) viewService.getViewModel(userVoucherView)!.setVoucher(voucher);
    else if (isAwaited) this.#showUserVoucher(voucher);
  }

  #openHelp(): void {
    this.services.links.openLink(config.clientConfig.voucherHelpLink());
  }
}
