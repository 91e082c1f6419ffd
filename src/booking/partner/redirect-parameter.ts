/** Page on the booking partner's site. */
export interface PartnerTarget {
  /** complete address on the partner's site; if it is set, all other fields except `embed` are ignored */
  url?: string;
  /** name of a page; empty for the home page */
  page?: string;
  country?: string;
  path?: string;
  /** true if the page is shown in a frame inside the application */
  embed?: boolean;
}

export interface PartnerIdentity {
  privateKey: string;
  mail: string;
}

/** Returns the parameter for the service's redirect page: user and target, encoded in Base64. */
export function redirectParameter({ privateKey, mail }: PartnerIdentity, target: PartnerTarget): string {
  const { country = '', embed, page = '', path, url } = target;
  const place = url
    ? [`ordavioUrl=${encodeURIComponent(url)}`]
    : [
        `page=${encodeURIComponent(page)}`,
        `country=${encodeURIComponent(country)}`,
        ...(path ? [`ordavioPath=${encodeURIComponent(path)}`] : []),
      ];
  const items = [`privateKey=${privateKey}`, `mail=${mail}`, ...(embed ? ['embed=1'] : []), ...place];
  // `btoa` takes single bytes only, so the text is encoded in UTF-8 first.
  return btoa(String.fromCharCode(...new TextEncoder().encode(items.join('&'))));
}
