/** Where on the booking partner's site the patient goes. */
export interface PartnerTarget {
  /** a whole address of the partner; the others count only without one */
  url?: string;
  /** name of a page; empty: the first one */
  page?: string;
  country?: string;
  path?: string;
  /** shown in the application's own frame */
  embed?: boolean;
}

export interface PartnerIdentity {
  privateKey: string;
  mail: string;
}

/** Who comes and where to, as the service's redirect page reads it. */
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
  // Addresses may have letters that Base64 alone doesn't know.
  return btoa(String.fromCharCode(...new TextEncoder().encode(items.join('&'))));
}
