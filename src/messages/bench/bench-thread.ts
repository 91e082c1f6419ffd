import { toRaw } from 'vue';
import type { AwayMode, DoctorRecord, Share } from '../../doctors';
import { fakeServices } from '../../shell/fake-services';
import type { Services } from '../../shell/services';
import { plainCopy, RawService } from '../../toolkit';
import { pictureServices } from '../../workbench/picture-services';
import { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService } from '../data/message-data-service';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import * as ownExtensions from '../own-extensions';
import type { MessageController } from '../section/message-controller';
import { ThreadExtensions, type ThreadPartName } from '../thread-extensions';

export interface BenchFacts {
  messages?: Partial<ThreadMessage>[];
  doctor?: Partial<DoctorRecord> & { awayMode?: AwayMode };
  share?: Partial<Share>;
  thread?: Partial<ThreadRecord>;
  /** Names of the parts that the conversation has. By default, it has all parts of the messages section. */
  parts?: ThreadPartName[];
  /** Services that replace the default ones. */
  services?: Parameters<typeof fakeServices>[0];
  /** Simulates what the patient has already done in the conversation. */
  act?(thread: PatientThreadViewModel): void;
}

/** Fake module that replaces the module of every section. It logs the functions that are called on it. */
const anyModule = new Proxy<Record<PropertyKey, unknown>>(
  { prepare: async () => {} },
  { get: (own, name) => own[name] ?? (async () => void console.info(`asks the section to ${String(name)}`)) },
);

class BenchController extends RawService {
  announceThread(): void {}
  triggerMessagesEvent(): void {}
}

const wait = () => new Promise((resolve) => setTimeout(resolve, 800));

/** Creates fake services. Requests are slow but always succeed. Error messages and questions appear in the browser's
 *  own dialogs. */
export function benchServices({ parts, services }: BenchFacts): Services {
  const threadExtensions = new ThreadExtensions();
  const isWanted = ([name]: [string, unknown]) => !parts || parts.includes(name as ThreadPartName);
  const wanted = Object.fromEntries(Object.entries(ownExtensions).filter(isWanted)) as typeof ownExtensions;
  threadExtensions.add(async () => wanted);
  return fakeServices({
    ...toRaw(pictureServices),
    threadExtensions,
    activeProfileService: { setId() {} },
    dialogs: {
      showMessage: async (message) => alert(message),
      showConfirm: async (message) => confirm(message),
      showConfirmWithOptions: async ({ message }) => confirm(message),
    },
    moduleService: { ...toRaw(pictureServices.moduleService), getModuleByName: () => anyModule as never },
    links: { openWrittenLink: (address) => void console.info('opens', address) },
    outbox: { of: () => [], settle() {} },
    priceService: { formatPrice: (price, currency) => `${price} ${currency}` },
    reports: { trackError: (error) => console.error(error), trackEvent() {} },
    requests: { postJSON: wait as never },
    user: { id: 'patient', customData: {}, dates: {} },
    viewService: { getCurrentViewModel: () => undefined, isBound: () => false },
    ...services,
  } as Parameters<typeof fakeServices>[0]);
}

/** Creates a conversation with the real parts of the messages section. It sends nothing. */
export async function benchThread(facts: BenchFacts, services: Services): Promise<PatientThreadViewModel> {
  const viewModel = new PatientThreadViewModel(services);
  const service: Partial<MessageDataService> = { readingLimit: 100, updateCachedMessage: () => undefined };
  viewModel.setMessageService(service as MessageDataService);
  const controller: object = new BenchController();
  viewModel.setMessageController(controller as MessageController);
  viewModel.setThread(threadOf(facts));
  await viewModel.initialize();
  viewModel.loadMessages((facts.messages ?? []).map(messageOf));
  facts.act?.(viewModel);
  return viewModel;
}

const HOUR = 3_600_000;

/** Creates a message. The first one is an hour old, and each further one comes a minute later. */
const messageOf = (fields: Partial<ThreadMessage>, index: number): ThreadMessage => ({
  _id: `message-${index}`,
  shareId: 'share',
  date: new Date(Date.now() - HOUR + index * 60_000).toISOString(),
  ...plainCopy(fields),
});

function threadOf({ doctor, share, thread }: BenchFacts): ThreadRecord {
  const otherName = 'Dr. Anna Weber';
  const originalShare = { _id: 'share', ...share };
  const otherParticipant = {
    displayName: otherName,
    initials: 'AW',
    profilePic: 'doctor-1',
    location: 'bg',
    originalShare,
    ...doctor,
  };
  return {
    threadKey: '',
    isPrivateChat: true,
    doctorId: 'doctor',
    otherName,
    otherInitials: 'AW',
    otherPic: 'doctor-1',
    patientInitials: 'MJ',
    patientName: 'Maria Jensen',
    allowNewMessage: true,
    originalShare,
    otherParticipant,
    ...thread,
  } as ThreadRecord;
}
