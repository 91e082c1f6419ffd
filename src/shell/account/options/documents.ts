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

/** Returns links to the terms of use. If any of the terms has a priority, the links are in the order in which the
 *  service sends the terms. Otherwise they are in the opposite order. */
export function termsLinks(terms: TermsRecord[], siteRoot: string): DocumentLink[] {
  const links = terms.flatMap(({ title, name, language }) =>
    title ? [{ title, address: `${siteRoot}/terms/${name}/${language}` }] : [],
  );
  return terms.some(({ priority }) => priority !== undefined) ? links : links.reverse();
}
