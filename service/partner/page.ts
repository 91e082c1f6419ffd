import type { FastifyRequest } from 'fastify';
import type { PageMessageName } from '../../src/booking/model/page-message';
import { languageOf } from '../http/languages';
import { escaped } from '../site/document';
import { fillPage } from '../site/fill-page';

/** Message that a page sends to the application around it as soon as it has loaded. */
interface Message {
  message: PageMessageName;
  [field: string]: string;
}

export interface PartnerPage {
  /** name by which the header menu knows the page */
  name?: string;
  title: string;
  /** HTML */
  body: string;
  tell?: Message;
}

/** Draws a page of the partner's site. `application` is the address of the patients' application. */
export const drawPage = (
  request: FastifyRequest,
  application: string,
  { body, name = '', tell, title }: PartnerPage,
): Promise<string> =>
  fillPage('partner.html', languageOf(request), {
    application: escaped(application),
    body,
    name: escaped(name),
    settings: escaped(JSON.stringify({ application, tell })),
    title: escaped(title),
  });
