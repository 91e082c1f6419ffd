import { isMedicalFile } from '../../model/file-path';
import type { ImageRecord } from '../../model/image-record';

export interface ViewedFile {
  /** without its folders */
  name: string;
  isDicom: boolean;
  id: string;
}

/** What one viewport shows: the slices of one series, or a single picture. */
export interface ImageGroup {
  /** folder of the series; empty for a picture */
  name: string;
  images: ViewedFile[];
}

/** Groups stand in the order of their first files. Two folders of one name are two series. */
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
