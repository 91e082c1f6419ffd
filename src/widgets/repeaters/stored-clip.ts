import { isDenied } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { ListedDocument } from '../pictures';

const POLL_DELAY = 300;
const MOST_POLLS = 399;

type ClipState = 'unknown' | 'deleted' | 'failed' | 'uploading' | 'playable';

/** Stored video of a message. While the server is still converting the video, asks for its state again, at most
 *  `MOST_POLLS` times. */
export class StoredClip extends ViewModel {
  state: ClipState = 'unknown';
  #record?: ListedDocument;
  #polls = 0;
  #timer?: ReturnType<typeof setTimeout>;
  /** Address of the view in which the polling has begun. The polling ends when the user leaves this view by "Back". */
  #view?: string;

  constructor(private readonly services: Pick<Services, 'pictures' | 'app' | 'moduleService'>) {
    super();
    this.track(() =>
      services.moduleService.bind('onNavigateBackViewEvent', ({ oldView }) => {
        if (this.#view && oldView === this.#view) this.#stop();
      }),
    );
    this.track(() => () => this.#stop());
  }

  async show(record: ListedDocument): Promise<void> {
    this.#stop();
    this.#record = record;
    this.state = 'unknown';
    const current = record.received ? record : await this.#findOwn(record);
    if (this.#record !== record) return;
    if (current) this.#follow(current);
    else this.state = 'deleted';
  }

  /** Looks up the patient's own video in their documents: it may have changed or been deleted since it was sent. */
  async #findOwn(record: ListedDocument): Promise<ListedDocument | undefined> {
    const { pictures } = this.services;
    const documents = await pictures.getImages().catch(() => [record]);
    const known = documents.find(({ _id }) => _id === record._id);
    // The list may have been loaded before another device has sent the video. So if the video isn't in the list, the
    // server is asked for it.
    return known ?? pictures.refreshImageData(record._id!).catch((error) => (isDenied(error) ? undefined : record));
  }

  #follow({ videoUploadFailed, videoProcessing }: ListedDocument): void {
    this.state = videoUploadFailed ? 'failed' : videoProcessing ? 'uploading' : 'playable';
    if (this.state !== 'uploading') return;
    this.#view ??= `#${this.services.app.view()?.id}`;
    this.#timer = setTimeout(() => this.#poll(), POLL_DELAY);
  }

  async #poll(): Promise<void> {
    if (this.#polls === MOST_POLLS) return;
    this.#polls++;
    const record = this.#record;
    // If the request fails, the polling ends, and `state` stays "uploading".
    const fresh = await this.services.pictures.refreshImageData(record!._id!).catch(() => undefined);
    if (fresh && this.#record === record) this.#follow(fresh);
  }

  #stop(): void {
    clearTimeout(this.#timer);
    this.#record = undefined;
  }
}
