/** An amount in major units, such as euros. */
export interface Price {
  price: number;
  /** Currency code, such as "EUR". */
  currency: string;
}

/** Price as it is stored in doctors' records, where the currency code is named `sign`. */
export interface DoctorPrice {
  price: number;
  sign: string;
}
