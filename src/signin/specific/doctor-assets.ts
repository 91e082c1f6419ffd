import { codeSegment } from '../server/sign-in-server';

const STYLE_SHEET = 'viewDoctorCustomCss';
/** Text in the addresses of a doctor's files that changes with each page load. So the browser never takes an old file
 *  from its cache. */
const version = crypto.randomUUID();

/** Loads a doctor's own styles and script for this page. They come from our service only, because the script runs where
 *  passwords are typed. */
export function loadDoctorAssets(code: string, siteRoot: string): void {
  const folder = `${siteRoot}/custom-asset/${codeSegment(code.toUpperCase())}/login/${version}`;
  document.getElementById(STYLE_SHEET)?.remove();
  const styles = Object.assign(document.createElement('link'), {
    id: STYLE_SHEET,
    rel: 'stylesheet',
    href: `${folder}/styles.css`,
  });
  const script = Object.assign(document.createElement('script'), { src: `${folder}/script.js` });
  document.head.append(styles);
  document.body.append(script);
}
