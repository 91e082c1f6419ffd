import { codeSegment } from '../server/sign-in-server';

const STYLE_SHEET = 'viewDoctorCustomCss';
/** New with each page, so that a doctor sees changes at once. */
const version = crypto.randomUUID();

/** A doctor can give this page an own look. The script runs where passwords are typed: it comes from our service only. */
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
