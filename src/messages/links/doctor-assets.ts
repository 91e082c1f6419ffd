const STYLE_ID = 'viewDoctorCustomCss';

/** The same for all doctors of one page, so that the browser keeps their files for as long as it is open. */
const page = globalThis as { viewDoctorVersion?: string };

/** Gives the page the look of the doctor whose link was opened, and what else the doctor has arranged. */
export function loadDoctorAssets(code: string, siteRoot: string): void {
  // Such a segment would lead to other files of the site.
  if (/^\.{1,2}$/.test(code)) return;
  page.viewDoctorVersion ??= crypto.randomUUID();
  const base = `${siteRoot}/custom-asset/${encodeURIComponent(code.toUpperCase())}/main/${page.viewDoctorVersion}`;
  document.getElementById(STYLE_ID)?.remove();
  const style = document.createElement('link');
  Object.assign(style, { id: STYLE_ID, rel: 'stylesheet', href: `${base}/styles.css` });
  document.head.append(style);
  const script = document.createElement('script');
  script.src = `${base}/script.js`;
  document.body.append(script);
}
