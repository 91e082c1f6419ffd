import type { Services } from '../shell/services';
import { ImageService } from './images/image-service';
import { ImageFileUpload } from './upload/image-file-upload';

export function createDocumentServices(services: Services): void {
  const imageFileUpload = new ImageFileUpload(services);
  services.imageFileUpload = imageFileUpload;
  const imageService = new ImageService(services);
  services.imageService = imageService;
  services.publicNames.ofClient({ imageFileUpload, imageService });
}
