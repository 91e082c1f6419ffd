/*
 * Drives the sign-in page from scripts that reach its models, its view factory and its services
 * through global names. The first test installs a service of its own before the page loads, so
 * that the page itself calls it during the sign-in. The second test waits until the models exist
 * and then changes them from outside. Both judge the outcome by what the page shows.
 */
import { expect, test } from './support/fixtures';
import { newAddress, openSignIn, signIn } from './support/sign-in-page';

// Global names that scripts of editions find on the sign-in page.
type EditionPage = Record<
  'AccountViewsFactory' | 'createLoginSpecificService' | 'loginMainModel' | 'vemo',
  // biome-ignore lint/suspicious/noExplicitAny: scripts have no types
  any
>;

test.skip(({ isMobile }) => isMobile, 'the size of the page makes no difference');

test("an edition's own sign-in service opens the profile form", async ({ page, patient }) => {
  await page.addInitScript(() => {
    const edition = globalThis as unknown as EditionPage;
    // Two hooks share this empty function. It is async, so a caller that waits for the hook still
    // gets a promise.
    const settled = async () => {};
    edition.createLoginSpecificService = (loginService: EditionPage['vemo']) => ({
      init: settled,
      getCustomInitialView() {},
      beforeLoginStart: settled,
      onEmailFound: async (_email: string, reply: object) => reply,
      async navigateToMain() {
        // The factory is looked up when the hook runs. An init script runs before the scripts of
        // the page, so the factory can't be read any earlier.
        const viewModel = edition.AccountViewsFactory.createEssentialsView();
        await viewModel.loadPatientGenders();
        viewModel.loadProfileData({ firstName: 'Zoë', lastName: 'Berg' }, false);
        loginService.navigate({ viewModel, view: '#essentials' });
      },
    });
  });
  await openSignIn(page);
  await signIn(page, patient);
  await expect(page.locator('#essentials').getByLabel('First name')).toHaveValue('Zoë');
});

test('scripts find the models of the views, open views and replace what the page does', async ({ page }) => {
  await openSignIn(page);
  const names = ['loginMainModel', 'signUpModel', 'accountActivationViewModel', 'mfaLoginViewModel'];
  const providers = ['google', 'facebook', 'apple', 'amazon', 'nobrix'].map((name) => `${name}SignOutViewModel`);
  for (const name of [...names, ...providers, 'beforeLoginFormModel', 'afterEssentialsFormModel'])
    await page.waitForFunction((model) => typeof Reflect.get(globalThis, model) === 'object', name);

  await page.evaluate(() => {
    const { loginMainModel, vemo } = globalThis as unknown as EditionPage;
    // Makes the next address count as found, although it is new. That is why the password view
    // follows instead of a notice that there is no account.
    vemo.loginService.checkAmazonAccount = async () => ({ found: true });
    loginMainModel.email = 'ann@example.com';
  });
  await expect(page.getByLabel('Continue with email')).toHaveValue('ann@example.com');
  await page.getByLabel('Continue with email').fill(newAddress());
  await page.keyboard.press('Enter');
  await expect(page.getByText('Please enter your password for')).toBeVisible();

  await page.evaluate(() => {
    const { AccountViewsFactory, vemo } = globalThis as unknown as EditionPage;
    vemo.loginService.navigate(AccountViewsFactory.getNewEmailAccountView());
  });
  await expect(page.getByRole('heading', { name: 'Set a password' })).toBeVisible();
});
