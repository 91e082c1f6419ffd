import { isMedicalFile } from '../../model/file-path';
import type { ImageRecord } from '../../model/image-record';

export interface ViewedFile {
  /** file name without folders */
  name: string;
  isDicom: boolean;
  id: string;
}

/** Pictures that one viewport shows: the slices of one medical series, or a single picture. */
export interface ImageGroup {
  /** name of the series' folder; empty for a picture */
  name: string;
  images: ViewedFile[];
}

/** Groups the medical files of a document by folder. Any other file is a group of its own. */
export function groupImages({ images = [] }: Partial<ImageRecord>): ImageGroup[] {
  const groups: ImageGroup[] = [];
  const series = new Map<string, ImageGroup>();
  for (const { _id: id, name: path } of images) {
    const end = path.lastIndexOf('/');
    const [folder, name] = [path.slice(0, Math.max(0, end)), path.slice(end + 1)];
    const file = { name, isDicom: isMedicalFile(name), id };
    const known = file.isDicom ? series.get(folder) : undefined;
    if (known) {
      known.images.push(file);
      continue;
    }
    const group = { name: file.isDicom ? folder.slice(folder.lastIndexOf('/') + 1) : '', images: [file] };
    groups.push(group);
    if (file.isDicom) series.set(folder, group);
  }
  return groups;
}
