import { plainCopy } from '../../../toolkit';
import type { DoctorRecord } from '../../model/doctor-record';
import type { ProtocolService } from '../protocol-service';
import { BaseShowProtocolViewModel } from './base-show-protocol-view-model';
import { bindingValue } from './binding-value';

type ProviderFilter = (provider: DoctorRecord) => boolean;

/** View model of an open care protocol, together with the doctors and clinics that take part in it. */
export class ShowProtocolViewModel extends BaseShowProtocolViewModel {
  declare readonly protocolService: ProtocolService;
  /** undefined until loaded */
  providers?: DoctorRecord[];
  isLoadingProviders = false;
  isLoadingProvidersFailed = false;

  /** Returns the doctors and clinics that pass the component's filter. The first call starts loading them. */
  getProviders(componentId: string): DoctorRecord[] {
    void this.dataChanged;
    void this.loadProviders();
    const component = this.getComponent(componentId);
    const filter = component && bindingValue(this, component, 'filter');
    const providers = this.providers ?? [];
    return typeof filter === 'function' ? providers.filter(filter as ProviderFilter) : providers;
  }

  shouldShowProviders(componentId: string): boolean {
    return this.getProviders(componentId).length > 0;
  }

  shouldShowNoProviders(componentId: string): boolean {
    return Boolean(this.providers) && !this.shouldShowProviders(componentId);
  }

  isSingleProvider(componentId: string): boolean {
    return this.getProviders(componentId).length === 1;
  }

  shouldShowProvidersLoader(): boolean {
    return this.isLoadingProviders && !this.isLoadingProvidersFailed;
  }

  async loadProviders(): Promise<void> {
    if (this.providers || this.isLoadingProviders || this.isLoadingProvidersFailed) return;
    this.isLoadingProviders = true;
    try {
      this.providers = await this.protocolService.loadProviders(plainCopy(this.protocol));
    } catch {
      // The list shows the error and offers another try.
      this.isLoadingProvidersFailed = true;
    }
    this.isLoadingProviders = false;
  }

  reloadProviders(): void {
    this.isLoadingProvidersFailed = false;
    void this.loadProviders();
  }

  selectProvider(provider: DoctorRecord): void {
    this.services.moduleService.getModuleByName('profile')!.showFoundVerifiedDoctor(plainCopy(provider));
  }
}
