/*
 * Loads a doctor's ratings and turns them into a list and a bar chart for display. The constructor
 * copies the doctor's details and sets each bar to zero, so the chart can be drawn before `load`
 * has finished. `load` then fetches the ratings and passes them to `#show`, which fills the list
 * and the bars.
 */
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { RatingScore } from '../model/doctor-parts';
import type { DoctorRecord } from '../model/doctor-record';
import { type DoctorRating, type ShownRating, STARS, shownRatings, starSpread } from './rating-list';

type Star = (typeof STARS)[number];

/** Bar chart of the ratings: `starWidth5` is the percentage of ratings with five stars, such as "40%". */
export interface DoctorRatingsViewModel
  extends Record<`starWidth${Star}`, string | 0>,
    Record<`starActive${Star}`, boolean> {}

/** View model of the ratings that patients have given a doctor. */
export class DoctorRatingsViewModel extends ViewModel {
  readonly doctorId?: string;
  readonly name: string;
  readonly initials: string;
  readonly profilePic: string;
  readonly ratingScore?: RatingScore;
  ratings: ShownRating[] = [];
  isLoading = true;
  /** true once the ratings have loaded; stays false after a failure */
  dataLoaded = false;

  constructor(
    private readonly services: Pick<Services, 'dialogs' | 'requests'>,
    doctor: Pick<DoctorRecord, 'doctorId' | 'initials' | 'name' | 'profilePic' | 'ratingScore'>,
  ) {
    super();
    this.doctorId = doctor.doctorId;
    this.name = doctor.name;
    this.initials = doctor.initials;
    this.profilePic = doctor.profilePic;
    this.ratingScore = doctor.ratingScore;
    for (const star of STARS) this.#setStar(star);
  }

  /**
   * Never rejects because of a failed request: the error is shown in a dialog, and `isLoading`
   * ends in both cases. `dataLoaded` tells success from failure.
   */
  async load(): Promise<void> {
    const { dialogs, requests } = this.services;
    try {
      this.#show(await requests.getJSON<DoctorRating[]>(`doctorRatings/${encodeURIComponent(this.doctorId ?? '')}`));
    } catch (error) {
      void dialogs.showMessage(error);
    }
    this.isLoading = false;
  }

  #show(ratings: DoctorRating[]): void {
    this.dataLoaded = true;
    this.ratings = shownRatings(ratings);
    // `starSpread` divides by the number of ratings, so an empty list must not reach it.
    if (!ratings.length) return;
    const spread = starSpread(ratings);
    STARS.forEach((star, index) => {
      // The percentages come in the order of `STARS`, so the index links them: ratings of 5, 5 and
      // 4 give "67%" for five stars, "33%" for four and "0%" for the others.
      this.#setStar(star, spread[index]!);
    });
  }

  /**
   * Without a percentage the width is the number 0, and with a percentage of 0 it is "0%". The bar
   * is inactive in both cases.
   */
  #setStar(star: Star, percent?: number): void {
    this[`starWidth${star}`] = percent === undefined ? 0 : `${percent}%`;
    this[`starActive${star}`] = Boolean(percent);
  }
}
