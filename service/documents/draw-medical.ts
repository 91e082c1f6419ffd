import imaging, { type DicomImage as Image } from 'dcmjs-imaging';

const { DicomImage, NativePixelDecoder } = imaging;

export interface Drawn {
  width: number;
  height: number;
  /** red, green, blue and opacity of each pixel */
  data: Uint8Array;
}

/** Returns whether a picture has colours of more than 8 bits. The DICOM package reads such pictures wrongly: it takes
 *  each half of a value for a pixel of its own. */
const isDeepColour = (image: Image) =>
  Number(image.getElement('SamplesPerPixel')) > 1 && Number(image.getElement('BitsAllocated')) > 8;

/** Draws the first frame of a medical picture, with the brightness and contrast that the file defines. */
export async function drawMedical({ buffer, byteOffset, length }: Uint8Array): Promise<Drawn> {
  if (!NativePixelDecoder.isInitialized()) await NativePixelDecoder.initializeAsync();
  const image = new DicomImage(buffer.slice(byteOffset, byteOffset + length) as ArrayBuffer);
  if (isDeepColour(image)) throw new Error('Colours of more than 8 bits can not be drawn.');
  const { width, height, pixels } = image.render();
  return { width, height, data: new Uint8Array(pixels) };
}
