import { config } from '../../config';
import type { Services } from '../../shell/services';
import type { DoctorSearchQuery } from '../model/directory-search';
import type { DoctorSearchFilter, FindDoctorOptions } from '../search/model/search-filter';
import type { InstalledProtocol, ProtocolItem } from './model/installed-protocol';

declare module '../../shell/services' {
  interface Services {
    protocolOperations: ProtocolOperations;
  }
}

/** Recorded item with the answers of a questionnaire. */
interface FormResult extends ProtocolItem {
  medicalFormData?: { id: string };
  formAnswers?: { id: string; a: string; answerData?: object }[];
}

/** Wanted answers by question id: a text, or a function that checks the answer. */
type Criteria = Record<string, string | ((answer: string) => boolean)>;

type Needs = Pick<
  Services,
  | 'app'
  | 'moduleService'
  | 'navigation'
  | 'ordavioHelper'
  | 'page'
  | 'protocolService'
  | 'sectionService'
  | 'site'
  | 'user'
  | 'viewService'
>;

const inOrder = <Item>(items: Item[] = [], isNewestFirst = false): Item[] =>
  isNewestFirst ? [...items].reverse() : items;

/** Functions that the application offers to the code of care protocols, which calls them by name. */
export class ProtocolOperations {
  /** names of the periods for recurring items */
  readonly consts = {
    MONTH_PERIOD: 'Month',
    DAY_PERIOD: 'Date',
    YEAR_PERIOD: 'Year',
    HOUR_PERIOD: 'Hours',
    MINUTE_PERIOD: 'Minutes',
  } as const;

  constructor(private readonly services: Needs) {}

  /** Returns whether an answer in `forms` meets at least one of the `criteria`. */
  checkAnswerMatch(forms: FormResult[], criteria: Criteria): boolean {
    return forms.some((form) =>
      Object.entries(criteria).some(([questionId, wanted]) => {
        const answer = answerOf([form], questionId);
        return Boolean(answer && (typeof wanted === 'function' ? wanted(answer.a) : wanted === answer.a));
      }),
    );
  }

  getAnswer(forms: FormResult[], questionId: string): string {
    return answerOf(forms, questionId)?.a ?? '';
  }

  getAnswerData(forms: FormResult[], questionId: string): object {
    return answerOf(forms, questionId)?.answerData ?? {};
  }

  getFormData(protocol: InstalledProtocol, formId: string, isNewestFirst?: boolean): FormResult | undefined {
    const forms = inOrder(protocol.clientItems as FormResult[] | undefined, isNewestFirst);
    return forms.find(({ medicalFormData }) => medicalFormData?.id === formId);
  }

  getNotification(protocol: InstalledProtocol, isNewestFirst?: boolean): ProtocolItem | undefined {
    const isInitial = ({ type, componentId }: ProtocolItem) => type === 'notification' && componentId === 'initial';
    return inOrder(protocol.serverItems, isNewestFirst).find(isInitial);
  }

  /** Stores in an item when and how often it recurs. The server reads `item.recurrence` and repeats the item. */
  setRecurrence(item: ProtocolItem, startDate: Date, period: string, value: number, skipEvery?: number): void {
    item.recurrence = { startDate, period, value, ...(skipEvery !== undefined && { skipEvery }) };
  }

  /** Returns an item that makes the service send a notification to the patient. */
  createNotification(group: string, componentId: string, text: string, fields: object = {}): ProtocolItem {
    return { type: 'notification', pushNotification: true, group, data: { componentId, text, ...fields } };
  }

  getResUrl({ protocolKey }: Pick<InstalledProtocol, 'protocolKey'>, file: string): string {
    return `${this.services.site.root}/protocols/${protocolKey}/${file}`;
  }

  /** Called by a protocol's code when it has drawn the content of an element, which can then be shown. */
  componentReady(elementId: string): void {
    this.services.protocolService.componentReady(elementId);
  }

  scrollTo(x: number, y: number): void {
    const { app, page } = this.services;
    void app.viewEngine.find(page.hash())?.element?.querySelector('ion-content')?.scrollToPoint(x, y);
  }

  resetScroller(): void {
    this.services.navigation.resetCurrentViewScroller();
  }

  /** Shows the page that is `step` pages further in the open sequence of pages, or further back if `step` is
   *  negative. */
  showPage(step: number): void {
    const viewModel = this.services.viewService.getCurrentViewModel() as { showPage?(step: number): void } | undefined;
    viewModel?.showPage?.(step);
  }

  /** Opens the search for doctors who take part in the open protocol. */
  openFindDoctor(
    serverFilter: DoctorSearchQuery = {},
    filter: DoctorSearchFilter = {},
    options: FindDoctorOptions = {},
  ): void {
    const { moduleService, protocolService } = this.services;
    const protocol = protocolService.currentProtocol?.protocolKey;
    moduleService.getModuleByName('search')!.openFindDoctor(filter, { ...serverFilter, protocol }, options);
  }

  navigateToBookAppointment(): void {
    const { ordavioHelper, page, sectionService, user } = this.services;
    if (page.isNativeShell) sectionService.goToSection(config.ordavioInApp ? 'calendars' : 'search');
    else page.openPage(ordavioHelper.getRedirectUrl('', user.customData.calendarCountry));
  }
}

function answerOf(forms: FormResult[], questionId: string) {
  for (const { formAnswers = [] } of forms) {
    const answer = formAnswers.find(({ id }) => id === questionId);
    if (answer) return answer;
  }
  return undefined;
}
