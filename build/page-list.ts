import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { ownClientConfiguration } from '../src/config/client-configuration.ts';
import commonBg from '../src/localization/texts/common/bg.ts';
import commonDe from '../src/localization/texts/common/de.ts';
import commonEn from '../src/localization/texts/common/en.ts';
import signinBg from '../src/localization/texts/signin/bg.ts';
import signinDe from '../src/localization/texts/signin/de.ts';
import signinEn from '../src/localization/texts/signin/en.ts';
import { fillIn, type Page } from './pages.ts';

/** the screen that a visit begins with */
const FIRST_SECTION = fileURLToPath(new URL('../src/doctors/search/landing/SearchSectionScreen.vue', import.meta.url));

const languages = {
  bg: { ...commonBg, ...signinBg },
  de: { ...commonDe, ...signinDe },
  en: { ...commonEn, ...signinEn },
};

/** A text inside a quoted attribute. */
const attribute = (text: string) => text.replaceAll('&', '&amp;').replaceAll('"', '&quot;');

// Scripts of editions stand after it.
const CLIENT = '<script vite-ignore src="/js/client-app.js"></script>';

/** The pages of the application. `isForPhone`: they will lie in the phone's application, which adds the bridge. */
export function pageList(root: string, isForPhone: boolean): Page[] {
  const read = (path: string) => readFileSync(`${root}/${path}`, 'utf8');
  // A doctor's own script comes from the service, and the phone's pages lie elsewhere.
  const scriptHosts = isForPhone ? [`https://${ownClientConfiguration.domainName}`] : [];
  const page = (file: string, template: string, values: Record<string, string> = {}): Page => ({
    file,
    scriptHosts,
    compilesAhead: template === 'application.html' || template === 'pdf-frame.html',
    render: () =>
      fillIn(read(`pages/${template}`), {
        TITLE: 'Vemora Telehealth App',
        OVERLAY: read('pages/start-overlay.html'),
        LOGO: read('public/icons/icon.svg'),
        BRIDGE: isForPhone ? '<script vite-ignore src="cordova.js"></script>' : '',
        ...values,
      }),
  });

  const valuesIn = (language: keyof typeof languages) => {
    const texts = languages[language];
    return {
      LANG: language,
      LOADING: attribute(texts.loading),
      TRYAGAIN: texts.tryAgain,
      OFFLINE: attribute(texts.clientConnectionError),
      ERROR: attribute(`${texts.somethingWentWrong}. ${texts.somethingWentWrongDesc}`),
      SLOW: attribute(texts.timeoutMessage),
    };
  };
  // Pages that only lead on show the overlay as long as they are there, without the script that waits for an application.
  const passing = (language: keyof typeof languages) => ({
    ...valuesIn(language),
    OVERLAY: read('pages/start-overlay.html').split('<script>', 1)[0]!,
  });
  const response = (provider: string, handOver = '') => ({
    ...page(`${provider.toLowerCase()}-response.bg.html`, 'provider-response.html', {
      ...passing('bg'),
      PROVIDER: provider,
      HANDOVER: handOver,
    }),
    isPlain: true,
  });

  return [
    page('index.html', 'launcher.html', passing('en')),
    response('Apple', '/apple-handover'),
    response('Facebook'),
    // It takes its words from the page around it.
    page('openPdf.html', 'pdf-frame.html'),
    ...(Object.keys(languages) as (keyof typeof languages)[]).flatMap((language) => {
      const values = valuesIn(language);
      return [
        {
          ...page(`home.${language}.html`, 'application.html', { ...values, TEXTS: language, ENTRY: 'home', CLIENT }),
          allowsEval: true,
          first: FIRST_SECTION,
        },
        page(`image.${language}.html`, 'image-viewer.html', { ...values, PLACE: isForPhone ? 'phone' : 'site' }),
        page(`login.${language}.html`, 'application.html', {
          ...values,
          TEXTS: `signin-${language}`,
          ENTRY: 'login',
          CLIENT: '',
        }),
      ];
    }),
  ];
}
