/*
 * Runs `VoucherNavigator` against a view service reduced to a stack of view models, and checks
 * which voucher is shown after a new code is claimed. `start` opens the first screen and returns
 * the stack together with the promises that the navigator has handed over for loading. The tests
 * wait for those promises, act on the view models directly, and then read the stack.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { wait } from '../../shell/helpers/wait';
import type { ViewService } from '../../shell/navigation/view-service';
import type { Voucher } from '../model/payment-settings';
import type { EnterVoucherViewModel } from './enter-voucher-view-model';
import { UserVoucherViewModel } from './user-voucher-view-model';
import { VoucherNavigator } from './voucher-navigator';

beforeEach(() => {
  installTexts(homeTable('en'));
  vi.stubGlobal('clientConfig', { voucherHelpLink: () => '' });
});

const voucher = (voucherCode: string, remainingCount: number): Voucher => ({
  voucherCode,
  voucherPolicy: 'p1',
  remainingCount,
  consultationsCount: 5,
  expiryDate: '2030-12-31',
});
const old = voucher('OLD', 0);

function start(stored?: Voucher) {
  const open: object[] = [];
  const card = () => open.find((viewModel) => viewModel instanceof UserVoucherViewModel);
  const work: Promise<unknown>[] = [];
  const viewService = {
    getViewModel: card,
    isBound: () => Boolean(card()),
    // Removes the view model only if it is on top. The result therefore tells the navigator
    // whether the patient was still on that screen.
    leave: (viewModel: object) => open.at(-1) === viewModel && Boolean(open.pop()),
    navigateToView: (_view: object, viewModel: object) => open.push(viewModel),
    showLoading: (_view: object, loading: Promise<unknown>) => work.push(loading),
  } as unknown as ViewService;
  const services = fakeServices({
    loadingTool: { guardSlowRead: (claim) => void work.push(claim) },
    navigation: { waitForCurrentView: async () => {} },
    viewService,
    voucherService: {
      GetVoucher: () => stored,
      Refresh: async () => ({ voucher: stored }),
      ClaimVoucher: async (code) => voucher(code, 5),
    },
  });
  new VoucherNavigator(services).navigateToVoucher();
  return { open, work };
}

test.each([
  ['the old one, which it replaces', old, ['NEW']],
  ['the profile, where nothing opens', undefined, []],
])('a new voucher for somebody who has gone back to %s', async (_case, stored, shown) => {
  const { open, work } = start(stored);
  await Promise.all(work);
  (open[0] as UserVoucherViewModel).onNewVoucher?.();
  // Taking the form off the stack before the code is sent makes `leave` return false, as if the
  // patient had gone back during the claim.
  const form = open.pop() as EnterVoucherViewModel;
  form.voucherCode = 'NEW';
  form.onAddVoucher();
  form.onNavigateBack();
  // Lets the claim and the steps that follow it finish before the stack is read.
  await wait(0);
  expect(open.map((card) => (card as UserVoucherViewModel).code)).toEqual(shown);
});

test('what was left on the old voucher doesn’t come back when that answer is later than the new voucher', async () => {
  const { open, work } = start(old);
  const card = open[0] as UserVoucherViewModel;
  // Set before the first `await`, so the answer with OLD is handled afterwards, finds a code in
  // the card, and must leave it alone.
  card.setVoucher(voucher('NEW', 5));
  await Promise.all(work);
  expect(card.code).toBe('NEW');
});
