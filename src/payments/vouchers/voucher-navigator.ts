import { config } from '../../config';
import type { Services } from '../../shell/services';
import type { Voucher } from '../model/payment-settings';
import { EnterVoucherViewModel } from './enter-voucher-view-model';
import { UserVoucherViewModel } from './user-voucher-view-model';
import { enterVoucherView, userVoucherView } from './views';

/** Leads through the screens of vouchers: the patient's own, and the one that takes a new code. */
export class VoucherNavigator {
  /** the patient's voucher, also one that can't be used any more */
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

  /** Without a voucher the service is asked what is left now. */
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
      // Another one may have been claimed meanwhile.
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

  /** The screen of the old voucher shows the new one, also to whoever has gone back to it before the answer. Only who still
   *  waits in the form is led to a new screen. */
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
