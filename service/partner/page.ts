import type { FastifyRequest } from 'fastify';
import type { PageMessageName } from '../../src/booking/model/page-message';
import { languageOf } from '../http/languages';
import { escaped } from '../site/document';
import { fillPage } from '../site/fill-page';

/** What a page tells the application around it once it is there. */
interface Message {
  message: PageMessageName;
  [field: string]: string;
}

export interface PartnerPage {
  /** by which the menu knows the page */
  name?: string;
  title: string;
  /** markup */
  body: string;
  tell?: Message;
}

/** `application` is the site that may show the page in a frame. */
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
