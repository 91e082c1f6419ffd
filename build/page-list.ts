import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { ownClientConfiguration } from '../src/config/client-configuration.ts';
import { shippedConfiguration } from '../src/config/page-configuration.ts';
import commonBg from '../src/localization/texts/common/bg.ts';
import commonDe from '../src/localization/texts/common/de.ts';
import commonEn from '../src/localization/texts/common/en.ts';
import paymentsBg from '../src/localization/texts/payments/bg.ts';
import paymentsDe from '../src/localization/texts/payments/de.ts';
import paymentsEn from '../src/localization/texts/payments/en.ts';
import signinBg from '../src/localization/texts/signin/bg.ts';
import signinDe from '../src/localization/texts/signin/de.ts';
import signinEn from '../src/localization/texts/signin/en.ts';
import { CLINIC } from './clinic-files.ts';
import { fillIn, type Page } from './pages.ts';

const inLanding = (file: string) => fileURLToPath(new URL(`../src/doctors/search/landing/${file}`, import.meta.url));

/** Screen with which a visit begins: the search for doctors. */
export const FIRST_SCREEN = inLanding('SearchSectionScreen.vue');

/** Modules that the home page imports as soon as it runs: the first screen, and the lower part of this screen. */
export const FIRST_MODULES = [FIRST_SCREEN, inLanding('parts/CountryOffer.vue')];

const languages = {
  bg: { ...commonBg, ...signinBg, ...paymentsBg },
  de: { ...commonDe, ...signinDe, ...paymentsDe },
  en: { ...commonEn, ...signinEn, ...paymentsEn },
};

type Language = keyof typeof languages;

/** Escapes a text for a quoted attribute. */
const attribute = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;');

// Script with functions that a clinic's script may call. So it comes before the clinic's script.
const CLIENT = '<script vite-ignore src="/js/client-app.js"></script>';

/** Returns the pages of the application. With `isForPhone`, they are for the phone's application, which adds the script
 *  of its native shell. */
export function pageList(root: string, isForPhone: boolean): Page[] {
  const read = (path: string) => readFileSync(`${root}/${path}`, 'utf8');
  const sign = () => {
    const own = `${CLINIC}/icons/icon.svg`;
    const picture = read(existsSync(`${root}/${own}`) ? own : 'public/icons/icon.svg');
    // Removes the lines that drawing programs write before the `<svg>` element.
    return picture.slice(picture.indexOf('<svg'));
  };
  // Doctors can have scripts of their own on the service. The phone's pages have another host than the service, so they
  // must allow its scripts explicitly.
  const scriptHosts = isForPhone ? [`https://${ownClientConfiguration.domainName}`] : [];
  const page = (file: string, template: string, values: Record<string, string> = {}): Page => ({
    file,
    scriptHosts,
    place: isForPhone ? './' : '/m/',
    render: () =>
      fillIn(read(`pages/${template}`), {
        TITLE: 'Vemora Telehealth App',
        OVERLAY: read('pages/start-overlay.html'),
        LOGO: sign(),
        BRIDGE: isForPhone ? '<script vite-ignore src="cordova.js"></script>' : '',
        ...values,
      }),
  });

  const valuesIn = (language: Language) => {
    const texts = languages[language];
    return {
      LANG: language,
      LOADING: attribute(texts.loading),
      TRYAGAIN: texts.tryAgain,
      OFFLINE: attribute(texts.clientConnectionError),
      ERROR: attribute(`${texts.somethingWentWrong}. ${texts.somethingWentWrongDesc}`),
      SLOW: attribute(texts.timeoutMessage),
      OLD: attribute(texts.browserTooOldMessage),
    };
  };
  // Values for pages on which the application never starts.
  const passing = (language: Language) => ({
    ...valuesIn(language),
    // Leaves out the overlay's script, which would report that the application doesn't start.
    OVERLAY: read('pages/start-overlay.html').split('<script>', 1)[0]!,
  });
  const plainPage = (language: Language, name: string, template: string, values: Record<string, string>) => ({
    ...page(`${name}.${language}.html`, template, { ...passing(language), ...values }),
    isPlain: true,
  });
  const response = (provider: string, handOver = '') =>
    plainPage('bg', `${provider.toLowerCase()}-response`, 'provider-response.html', {
      PROVIDER: provider,
      HANDOVER: handOver,
    });
  /** Returns the pages that are shown between the application and a payment provider. */
  const paymentPages = (language: Language) => {
    const texts = languages[language];
    const words = {
      CANCEL: texts.cancel,
      CANCELED: texts.payPalCancelTitle,
      CANCELEDTEXT: texts.payPalCancel,
      FAILED: texts.payPalFailTitle,
      FAILEDTEXT: texts.payPalFail,
      PAID: texts.payPalSuccessTitle,
      PAIDTEXT: texts.payPalSuccess,
      PAYMENT: texts.payment,
      PROCESSING: texts.processing,
      PROCESSINGTEXT: texts.paymentTakesLong,
    };
    return ['payment-redirect', 'payment-card', 'payment-result', 'payment-frame', 'hyperpay-widget'].map((name) =>
      plainPage(language, name, `${name}.html`, words),
    );
  };

  return [
    page('index.html', 'launcher.html', passing('en')),
    response('Apple', '/apple-handover'),
    response('Facebook'),
    // A single page for all languages, because it takes its texts from the page around it.
    page('openPdf.html', 'pdf-frame.html'),
    ...(Object.keys(languages) as Language[]).flatMap((language) => {
      const values = valuesIn(language);
      return [
        {
          ...page(`home.${language}.html`, 'application.html', {
            ...values,
            TEXTS: language,
            ENTRY: 'home',
            // In a browser, a script in the page sends the first requests early. On a phone, the launcher has already
            // sent them.
            CLIENT: isForPhone ? CLIENT : read('pages/first-questions.html') + CLIENT,
            VERSION: shippedConfiguration.vemoraBuildVersion,
          }),
          allowsEval: true,
          first: FIRST_MODULES,
        },
        page(`image.${language}.html`, 'image-viewer.html', { ...values, PLACE: isForPhone ? 'phone' : 'site' }),
        page(`login.${language}.html`, 'application.html', {
          ...values,
          TEXTS: `signin-${language}`,
          ENTRY: 'login',
          CLIENT: '',
        }),
        // The phone's application needs no pages for payments, because it opens those of the site in the phone's
        // browser.
        ...(isForPhone ? [] : paymentPages(language)),
      ];
    }),
  ];
}
