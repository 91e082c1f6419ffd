/** The language of the pages. */
export interface LanguageService {
  /** the one that the home page will open in */
  userLanguage: string;
  /** in the language itself */
  readonly userLanguageName: string;
  /** all that can be chosen, with their own names */
  readonly languages: { id: string; text: string }[];
  /** Opens this page in the language. */
  changeLanguage(id: string): Promise<void>;
}
