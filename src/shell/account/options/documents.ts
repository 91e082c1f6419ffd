/** Terms as the service lists them. */
export interface TermsRecord {
  title?: string;
  name: string;
  language: string;
  priority?: number;
}

/** A page of the site or of the company that the settings lead to. */
export interface DocumentLink {
  title: string;
  address: string;
  /** id of its row, for editions that style it */
  id?: string;
}

/** In the service's order when it gives priorities, else the other way round. */
export function termsLinks(terms: TermsRecord[], siteRoot: string): DocumentLink[] {
  const links = terms.flatMap(({ title, name, language }) =>
    title ? [{ title, address: `${siteRoot}/terms/${name}/${language}` }] : [],
  );
  return terms.some(({ priority }) => priority !== undefined) ? links : links.reverse();
}
