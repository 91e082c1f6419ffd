import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { VoiceMessage } from '../../model/thread-message';
import type { AudioFiles } from '../audio-files';
import { getAudioTime } from '../minutes-and-seconds';
import { type PlayState, PlayStatus } from './play-state';

/** A message's card, as far as it is heard. */
export interface VoiceCard {
  audio?: VoiceMessage;
}

const { loading, paused, playing, stopped } = PlayStatus;

/** Plays the voice messages of a conversation, one at a time. Their cards may come and go meanwhile: the sound belongs to
 *  none of them. */
export class VoicePlayback extends ViewModel {
  currentAudio?: VoiceMessage;
  /** whole seconds played of it */
  currentAudioTimer = 0;
  /** by the ids of the voice messages */
  readonly states: Record<string, PlayState | undefined> = {};
  #player?: HTMLAudioElement;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'site'>,
    private readonly files: Pick<AudioFiles, 'addressOf'>,
    /** Not while the microphone would hear it. */
    readonly isAllowed: () => boolean,
  ) {
    super();
  }

  /** Starts it, or goes on where it was paused. While another one is loading nothing happens. */
  playAudioMessage({ data: { audio } }: { data: VoiceCard }): void {
    if (!audio || !this.isAllowed()) return;
    if (this.#isCurrent(audio)) {
      this.#show(playing);
      this.#play();
    } else if (this.#status !== loading) this.#start(audio);
  }

  pauseAudioMessage({ data: { audio } }: { data: VoiceCard }): void {
    if (audio && this.#isCurrent(audio)) this.#player?.pause();
  }

  /** Goes on from there, or begins there. */
  moveAudioMessage({ audio }: VoiceCard, seconds: number): void {
    if (!audio) return;
    if (!this.#isCurrent(audio)) this.playAudioMessage({ data: { audio } });
    if (!this.#isCurrent(audio) || !this.#player) return;
    this.#player.currentTime = seconds;
    this.currentAudioTimer = seconds;
    if (this.#status !== loading) this.#show(this.#status!);
  }

  stopCurrentAudio(): void {
    if (!this.currentAudio) return;
    this.#show(stopped, this.currentAudio.audioDuration);
    this.currentAudio = undefined;
    // Nothing is fetched any more, and the address with the private key is gone.
    this.#player?.removeAttribute('src');
    this.#player?.load();
  }

  shouldShowLoading(card: VoiceCard): boolean {
    return this.#stateOf(card)?.status === loading;
  }

  shouldShowPlay(card: VoiceCard): boolean {
    return !this.shouldShowLoading(card) && !this.shouldShowPause(card);
  }

  shouldShowPause(card: VoiceCard): boolean {
    return this.#stateOf(card)?.status === playing;
  }

  readonly getAudioTime = getAudioTime;

  /** text of the time that is played, or of the whole length */
  getAudioDuration(card: VoiceCard): string {
    const state = this.#stateOf(card);
    return getAudioTime((state?.status ? state.duration : card.audio?.audioDuration) ?? 0);
  }

  /** seconds played; 0 unless it plays or is paused */
  getPosition(card: VoiceCard): number {
    const state = this.#stateOf(card);
    return state?.status === playing || state?.status === paused ? state.duration : 0;
  }

  getAudioProgressWidth(card: VoiceCard): string {
    const length = card.audio?.audioDuration;
    return `${length ? Math.round((100 * this.getPosition(card)) / length) : 0}%`;
  }

  override dispose(): void {
    super.dispose();
    this.stopCurrentAudio();
    this.#player?.remove();
    this.#player = undefined;
  }

  #start(audio: VoiceMessage): void {
    this.stopCurrentAudio();
    this.currentAudio = audio;
    this.currentAudioTimer = 0;
    this.#show(loading, audio.audioDuration);
    this.#player ??= this.#createPlayer();
    this.#player.src = this.files.addressOf(audio);
    this.#play();
  }

  #play(): void {
    // What is wrong with the file the player tells by an event. A browser that wants another press gets one.
    this.#player?.play().catch((error: DOMException) => error.name === 'NotAllowedError' && this.#show(paused));
  }

  #createPlayer(): HTMLAudioElement {
    const player = document.createElement('audio');
    // No other device is told the address.
    player.disableRemotePlayback = true;
    // Also raised when headphones or a call stop and start it.
    player.onplaying = () => this.#follow(playing);
    player.onpause = () => player.ended || this.#follow(paused);
    player.ontimeupdate = () => this.#status === playing && this.#follow(playing);
    player.onended = () => this.stopCurrentAudio();
    player.onerror = () => this.#fail();
    document.body.append(player);
    return player;
  }

  #follow(status: PlayState['status']): void {
    if (!this.currentAudio || !this.#player) return;
    this.currentAudioTimer = Math.min(Math.floor(this.#player.currentTime), this.currentAudio.audioDuration);
    this.#show(status);
  }

  /** The player's own words may hold the address. */
  #fail(): void {
    if (!this.currentAudio) return;
    const { dialogs, site } = this.services;
    this.stopCurrentAudio();
    void dialogs.showMessage(site.isOnLine() ? texts.voiceMessageError : texts.offlineModeMessage);
  }

  #show(status: PlayState['status'], duration = this.currentAudioTimer): void {
    const state = this.#stateOf({ audio: this.currentAudio });
    // Several times a second nothing has changed.
    if (this.currentAudio && (state?.status !== status || state.duration !== duration))
      this.states[this.currentAudio._id] = { status, duration };
  }

  #isCurrent({ _id }: VoiceMessage): boolean {
    return this.currentAudio?._id === _id;
  }

  #stateOf({ audio }: VoiceCard): PlayState | undefined {
    return audio && this.states[audio._id];
  }

  get #status(): PlayState['status'] | undefined {
    return this.#stateOf({ audio: this.currentAudio })?.status;
  }
}
