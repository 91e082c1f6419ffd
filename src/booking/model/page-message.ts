/** What the booking partner's pages tell the application, and what comes with it. */
interface PageMessages {
  /** A page begins to load; `start` tells whether it is the first one since the patient came. */
  ordavioLoading: { start?: boolean };
  ordavioWillUnload: object;
  /** `url` is the page's path. */
  ordavioLoaded: { url?: string };
  /** The partner doesn't know the patient any more. */
  ordavioNotAuthorized: object;
  ordavioError: { error?: string };
  ordavioBookingCompleted: object;
  ordavioPaymentRequested: { paymentUrl?: string };
  /** an address that adds the appointment to a calendar */
  ordavioGoogleCalendar: { url?: string };
  /** an address that names the appointment: its conversation is to be shown */
  ordavioViewConsultation: { url?: string };
  /** an address that ends in a doctor's code: the patient wants to write to them */
  ordavioSendMessage: { url?: string };
  /** The search is to begin anew. */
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

/** Anybody may send a window a message: it counts only when it comes from the frame's own page, as long as that is one of
 *  the partner's, and is as they write them. */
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
