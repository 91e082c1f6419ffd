import { isDenied } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { ListedDocument } from '../pictures';

const POLL_DELAY = 300;
const MOST_POLLS = 399;

type ClipState = 'unknown' | 'deleted' | 'failed' | 'uploading' | 'playable';

/** A video clip on the server. Follows it until the server has converted it. */
export class StoredClip extends ViewModel {
  state: ClipState = 'unknown';
  #record?: ListedDocument;
  #polls = 0;
  #timer?: ReturnType<typeof setTimeout>;
  /** Address of the view in which the polling began. Leaving it backwards ends it. */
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

  /** The patient's own clips may have changed or gone since the message that shows them. Without the list the clip is
   *  taken as it is. */
  async #findOwn(record: ListedDocument): Promise<ListedDocument | undefined> {
    const { pictures } = this.services;
    const documents = await pictures.getImages().catch(() => [record]);
    const known = documents.find(({ _id }) => _id === record._id);
    // Another device may have sent it since the list was read.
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
    // After a failure the button stays as it is.
    const fresh = await this.services.pictures.refreshImageData(record!._id!).catch(() => undefined);
    if (fresh && this.#record === record) this.#follow(fresh);
  }

  #stop(): void {
    clearTimeout(this.#timer);
    this.#record = undefined;
  }
}
