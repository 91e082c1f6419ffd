import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { BotRequestStep, BotResponse, BotStart, LabValue } from '../../model/bot-protocol';
import type { LanguageMap } from '../../model/language-map';

type Options = { summaryQuestions: true } | null;
type Answer = NonNullable<BotResponse['response']>;
type Round = Required<Pick<Answer, 'nextQuery'>>;
export type Outcome = Required<Pick<Answer, 'conditions' | 'summaryQuestions'>>;

/** Conducts one interview with the service. Each request contains all earlier answers,
 *  so a failed one can simply be sent again. */
export class BotService {
  /** Names of the symptoms that the patient has. `negativeSymptoms` has the names of those that the patient doesn't
   *  have. */
  readonly positiveSymptoms: LanguageMap[] = [];
  readonly negativeSymptoms: LanguageMap[] = [];
  readonly labResults: LabValue[] = [];
  #lastResponse?: BotResponse;
  readonly #requests = new Set<AbortController>();

  constructor(
    private readonly services: Pick<Services, 'requests'>,
    /** Id of the person for whom all requests are sent, even while the application shows another person. */
    private readonly person: string,
  ) {}

  async botInit(start: Omit<BotStart, 'labs'>): Promise<BotResponse> {
    const data: BotStart = { ...start, labs: this.labResults };
    const reply = await this.#send({ version: 'v4', type: 'map', data });
    this.positiveSymptoms.push(...start.symptoms.map((name) => ({ bg: name, en: name, de: name })));
    return reply;
  }

  /** Resolves with the next round of questions, or with the result of the interview if `summaryQuestions` is set. */
  async getSuggestions(options: { summaryQuestions: true }): Promise<Outcome>;
  async getSuggestions(options?: null): Promise<Round>;
  async getSuggestions(options: Options = null): Promise<Answer> {
    const base = this.#lastResponse!;
    const { response: _, ...rest } = base;
    const { response } = await this.#send({ ...rest, options }, (reply) =>
      options ? hasOutcome(reply) : Array.isArray(reply.response?.nextQuery?.suggestions),
    );
    this.#noteAnswers(base);
    return response!;
  }

  addStep(step: BotRequestStep): void {
    this.#lastResponse!.request.steps.push(step);
  }

  /** Adds laboratory values. A newer value replaces the older one of the same test. */
  addLabs(labs: LabValue[] = []): void {
    for (const { loinc, value } of labs) {
      const known = this.labResults.find((lab) => lab.loinc === loinc);
      if (known) known.value = value;
      else this.labResults.push({ loinc, value });
    }
  }

  abortAllRequests(): void {
    for (const request of this.#requests) request.abort();
    this.#requests.clear();
  }

  async #send(body: object, isWhole: (reply: BotResponse) => boolean = () => true): Promise<BotResponse> {
    const request = new AbortController();
    this.#requests.add(request);
    try {
      const options = { signal: request.signal, person: this.person };
      const reply = await this.services.requests.postJSON<BotResponse>('botapi', plainCopy(body), options);
      const { initialSymptoms, steps } = reply?.request ?? {};
      if (reply?.error || !Array.isArray(initialSymptoms) || !Array.isArray(steps) || !isWhole(reply))
        throw new Error('The interview got no answer that it can go on with.');
      this.#lastResponse = reply;
      return reply;
    } finally {
      this.#requests.delete(request);
    }
  }

  /** Stores the names of the symptoms that the patient has confirmed or denied. */
  #noteAnswers({ request, response }: BotResponse): void {
    // The service's response contains `suggestions`, the symptoms that it asks about, and `request`, the request to
    // send next. `addStep` has already added the patient's answers to `request` as its last step. The answers contain
    // the ids of the symptoms, but not their names, so the names are looked up in `suggestions`.
    const suggestions = response?.nextQuery?.suggestions ?? [];
    const namesOf = (entries: { cui: string }[] = []): LanguageMap[] =>
      entries.flatMap(({ cui }) => suggestions.filter(({ cuis }) => cuis.includes(cui)).map(({ name }) => name));
    const last = request.steps.at(-1);
    this.positiveSymptoms.push(...namesOf(last?.positive));
    this.negativeSymptoms.push(...namesOf(last?.negative));
  }
}

const hasOutcome = ({ response }: BotResponse): boolean =>
  Array.isArray(response?.conditions?.dsyn) &&
  Array.isArray(response.conditions.specialties) &&
  Boolean(response.summaryQuestions?.period && response.summaryQuestions.severity);
