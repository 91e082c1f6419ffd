/** An amount in major units, such as euros. */
export interface Price {
  price: number;
  /** code, such as "EUR" */
  currency: string;
}

/** As doctors' records write it: here the currency's code is named `sign`. */
export interface DoctorPrice {
  price: number;
  sign: string;
}
