import { plainCopy } from '../../../toolkit';
import type { DoctorRecord } from '../../model/doctor-record';
import type { ProtocolService } from '../protocol-service';
import { BaseShowProtocolViewModel } from './base-show-protocol-view-model';
import { bindingValue } from './binding-value';

type ProviderFilter = (provider: DoctorRecord) => boolean;

/** An open care protocol with the doctors and clinics that take part in it. */
export class ShowProtocolViewModel extends BaseShowProtocolViewModel {
  declare readonly protocolService: ProtocolService;
  /** nothing until they were asked for */
  providers?: DoctorRecord[];
  isLoadingProviders = false;
  isLoadingProvidersFailed = false;

  /** Those that the component's filter lets through. The first question loads them. */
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
      // The list says so and offers another try.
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
