import type { Services } from '../shell/services';
import { PdfService } from './pdf/pdf-service';

export function createDocumentServices(services: Services): void {
  services.pdfService = new PdfService(services);
  services.publicNames.ofClient({ pdfService: services.pdfService });
}
