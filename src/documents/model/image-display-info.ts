/** What lists and cards show of a document. */
export interface ImageDisplayInfo {
  isImage: boolean;
  isVideoImage: boolean;
  isGroupImage: boolean;
  isPdf: boolean;
  isDoc: boolean;
  /** as `isImage`; templates of editions read it */
  showImg: boolean;
  /** empty: the screen loads the picture */
  imageSrc: string;
  imageAlt: string;
  /** empty for pictures */
  documentDisplayName: string;
  /** a single blank when there is none */
  docExt: string;
  description: string;
  /** ready to show */
  date: string;
}
