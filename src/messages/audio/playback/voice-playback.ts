import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { VoiceMessage } from '../../model/thread-message';
import type { AudioFiles } from '../audio-files';
import { getAudioTime } from '../minutes-and-seconds';
import { type PlayState, PlayStatus } from './play-state';

/** Fields of a message's card that are needed for playback. */
export interface VoiceCard {
  audio?: VoiceMessage;
}

const { loading, paused, playing, stopped } = PlayStatus;

/** Plays the voice messages of a conversation, one at a time. The sound doesn't stop when the message's card is removed
 *  from the page. */
export class VoicePlayback extends ViewModel {
  currentAudio?: VoiceMessage;
  /** Played time of the current message in whole seconds. */
  currentAudioTimer = 0;
  /** Playback states by the id of the voice message. */
  readonly states: Record<string, PlayState | undefined> = {};
  #player?: HTMLAudioElement;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'site'>,
    private readonly files: Pick<AudioFiles, 'addressOf'>,
    /** Returns false while the microphone is on, because it would record the sound. */
    readonly isAllowed: () => boolean,
  ) {
    super();
  }

  /** Plays a message, or continues it after a pause. Does nothing while another message is loading. */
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

  /** Moves the playback of a message to the position `seconds`, even during a pause. If the message isn't the current
   *  one, starts it first, like `playAudioMessage`. */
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
    // Stops the download, and removes the address, which contains the user's private key.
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

  getAudioDuration(card: VoiceCard): string {
    const state = this.#stateOf(card);
    return getAudioTime((state?.status ? state.duration : card.audio?.audioDuration) ?? 0);
  }

  /** Returns the played time in seconds, which is the state's `duration`, or 0 if the message is neither playing nor
   *  paused. */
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
    // `onerror` handles faults of the file. If the browser refuses to play without another press, the play button
    // appears again.
    this.#player?.play().catch((error: DOMException) => error.name === 'NotAllowedError' && this.#show(paused));
  }

  #createPlayer(): HTMLAudioElement {
    const player = document.createElement('audio');
    // Prevents playback on other devices. They would receive the address, which contains the private key.
    player.disableRemotePlayback = true;
    // These events are also raised when headphones or a phone call pause and continue the sound.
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

  /** Shows a general error message. The player's own message could contain the address with the private key. */
  #fail(): void {
    if (!this.currentAudio) return;
    const { dialogs, site } = this.services;
    this.stopCurrentAudio();
    void dialogs.showMessage(site.isOnLine() ? texts.voiceMessageError : texts.offlineModeMessage);
  }

  #show(status: PlayState['status'], duration = this.currentAudioTimer): void {
    const state = this.#stateOf({ audio: this.currentAudio });
    // This is called several times per second, so the state is replaced only if it has changed.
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
