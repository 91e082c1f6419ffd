import type { Services } from '../shell/services';
import { ImageService } from './images/image-service';
import { PdfService } from './pdf/pdf-service';
import { ImageBindingService } from './screens/image-binding-service';
import { ImageFileUpload } from './upload/image-file-upload';

export function createDocumentServices(services: Services): void {
  services.imageFileUpload = new ImageFileUpload(services);
  services.imageService = new ImageService(services);
  services.pdfService = new PdfService(services);
  services.imageBindingService = new ImageBindingService(services);
  const { imageFileUpload, imageService, pdfService } = services;
  services.publicNames.ofClient({ imageFileUpload, imageService, pdfService });
}
