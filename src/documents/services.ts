/*
 * Creates the services of documents and stores them on the shared `services` object. Each
 * constructor gets that same object, so anything it reads while it runs must have been assigned
 * before.
 */
import type { Services } from '../shell/services';
import { DesktopUpload } from './desktop-upload/desktop-upload';
import { ImageService } from './images/image-service';
import { PdfService } from './pdf/pdf-service';
import { ImageBindingService } from './screens/image-binding-service';
import { ImageFileUpload } from './upload/image-file-upload';

export function createDocumentServices(services: Services): void {
  services.imageFileUpload = new ImageFileUpload(services);
  services.imageService = new ImageService(services);
  services.pdfService = new PdfService(services);
  services.desktopUpload = new DesktopUpload(services);
  services.imageBindingService = new ImageBindingService(services);
  const { desktopUpload, imageFileUpload, imageService, pdfService } = services;
  // `imageBindingService` is left out here and stays reachable through `services` only.
  services.publicNames.ofClient({ desktopUpload, imageFileUpload, imageService, pdfService });
}
