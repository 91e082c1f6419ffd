const STYLE_ID = 'viewDoctorCustomCss';

const page = globalThis as { viewDoctorVersion?: string };

/** Loads the style sheet and the script of the doctor whose link was opened. */
export function loadDoctorAssets(code: string, siteRoot: string): void {
  // With a code like "..", the address would lead to other files of the site.
  if (/^\.{1,2}$/.test(code)) return;
  // The random version prevents the browser from taking old files from its cache.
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
