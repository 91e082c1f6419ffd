/** Messages that the booking partner's pages send to the application, with their data. */
interface PageMessages {
  /** A page begins to load. `start` is true for the first page after the patient has opened the partner's site. */
  ordavioLoading: { start?: boolean };
  ordavioWillUnload: object;
  /** A page has loaded. `url` is its path. */
  ordavioLoaded: { url?: string };
  /** The partner's session for the patient has expired. */
  ordavioNotAuthorized: object;
  ordavioError: { error?: string };
  ordavioBookingCompleted: object;
  ordavioPaymentRequested: { paymentUrl?: string };
  /** The patient wants to add the appointment to a calendar. `url` is the calendar's page for that. */
  ordavioGoogleCalendar: { url?: string };
  /** The patient wants to see the conversation about an appointment. `url` contains the appointment's id. */
  ordavioViewConsultation: { url?: string };
  /** The patient wants to write to a doctor. `url` ends with the doctor's code. */
  ordavioSendMessage: { url?: string };
  /** The patient wants to start a new search. */
  ordavioStartOver: object;
}

export type PageMessageName = keyof PageMessages;

export type OrdavioPageMessage<Name extends PageMessageName = PageMessageName> = {
  [Each in Name]: { message: Each } & PageMessages[Each];
}[Name];

export const OrdavioMessageNames: PageMessageName[] = [
  'ordavioLoading',
  'ordavioWillUnload',
  'ordavioLoaded',
  'ordavioNotAuthorized',
  'ordavioError',
  'ordavioBookingCompleted',
  'ordavioPaymentRequested',
  'ordavioGoogleCalendar',
  'ordavioViewConsultation',
  'ordavioSendMessage',
  'ordavioStartOver',
];

const TEXTS = ['url', 'error', 'paymentUrl'];

/** Returns undefined if the message isn't from the partner's page in `frame`, because any page can send messages. */
export function readPageMessage(
  { data, origin, source }: Pick<MessageEvent, 'data' | 'origin' | 'source'>,
  frame: MessageEventSource | null | undefined,
  partnerOrigin: string,
): OrdavioPageMessage | undefined {
  if (!partnerOrigin || origin !== partnerOrigin || !frame || source !== frame) return;
  if (!OrdavioMessageNames.includes(data?.message)) return;
  const isSound = TEXTS.every((name) => data[name] === undefined || typeof data[name] === 'string');
  return isSound ? data : undefined;
}
