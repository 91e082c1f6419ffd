/** document with terms of use, as the service lists it */
export interface TermsRecord {
  title?: string;
  name: string;
  language: string;
  priority?: number;
}

/** Link in the settings to a page of the site or of the company. */
export interface DocumentLink {
  title: string;
  address: string;
  /** id of the link's row, for clinics' styles */
  id?: string;
}

/** Returns links to the terms of use. If any of the terms has a priority, the service has already sorted them, and the
 *  links keep that order. Otherwise the service sends the terms that belong at the top last, so the links are in the
 *  opposite order. */
export function termsLinks(terms: TermsRecord[], siteRoot: string): DocumentLink[] {
  const links = terms.flatMap(({ title, name, language }) =>
    title ? [{ title, address: `${siteRoot}/terms/${name}/${language}` }] : [],
  );
  return terms.some(({ priority }) => priority !== undefined) ? links : links.reverse();
}
