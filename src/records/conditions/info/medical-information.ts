import { config } from '../../../config';
import type { Address } from '../../../shell/requests/operations';
import type { Services } from '../../../shell/services';

declare module '../../../shell/services' {
  interface Services {
    medicalInformation: MedicalInformation;
  }
}

export interface Summary {
  title: string;
  /** HTML from the public service; it has to be cleaned before the application shows it */
  markup: string;
}

interface Entry {
  title?: { _value?: string };
  summary?: { _value?: string };
}

const ICD_10_CM = '2.16.840.1.113883.6.90';

/** Reads texts about illnesses from a public service. Each request contains the ICD-10-CM code of an illness, but
 *  nothing about the patient. */
export class MedicalInformation {
  constructor(private readonly services: Pick<Services, 'requests' | 'site'>) {}

  /** Resolves with the texts for `codes`. `isUnavailable` is true if the service has replied for one of the codes, but
   *  has no text for it. */
  async find(codes: string[]): Promise<{ summaries: Summary[]; isUnavailable: boolean }> {
    const byTitle = new Map<string, string>();
    let isUnavailable = false;
    const read = (answer: { feed?: { entry?: Entry | Entry[] } } | null) => {
      const found = answer?.feed?.entry;
      // A reply without a list doesn't say whether there is a text for this code, so it is ignored. An empty list isn't
      // ignored: it means that the service has no text for this code, so `isUnavailable` is set below.
      if (!found) return;
      const entries = [found].flat().filter(({ summary }) => summary);
      if (!entries.length) isUnavailable = true;
      for (const { summary, title } of entries) {
        const name = title?._value ?? '';
        if (!byTitle.has(name)) byTitle.set(name, summary?._value ?? '');
      }
    };
    // If a request fails, its code is left out, because the other codes may have texts. So this function never rejects.
    await Promise.allSettled(codes.map(async (code) => read(await this.#ask(code))));
    return { summaries: [...byTitle].map(([title, markup]) => ({ title, markup })), isUnavailable };
  }

  async #ask(code: string): Promise<{ feed?: { entry?: Entry | Entry[] } } | null> {
    const question = new URLSearchParams({
      'mainSearchCriteria.v.cs': ICD_10_CM,
      knowledgeResponseType: 'application/json',
      'mainSearchCriteria.v.c': code,
    });
    const { requests, site } = this.services;
    const address = new URL(`${config.medicalInfoAddress}/service?${question}`, `${site.root}/`);
    return requests.getJSON(address.href as Address);
  }
}
