import type {Subscription} from '@/platform/types';

import type {
  AccountEvent,
  ComplianceFailure,
  EnrollmentChange,
  IntunePolicy,
  ManagedAccount,
  PolicyChange,
} from './types';

type Subscribe<Event> = (listener: (event: Event) => void) => Subscription | undefined;

const neverTells = () => undefined;

/**
 * The only place where the app meets the library for app protection. This build does not contain it, so no server is
 * managed and there are no events. A build that contains the library replaces only this class.
 */
class IntuneManagerSingleton {
  subscribeToAuthRequired: Subscribe<AccountEvent> = neverTells;
  subscribeToComplianceFailed: Subscribe<ComplianceFailure> = neverTells;
  subscribeToConditionalLaunchBlocked: Subscribe<AccountEvent> = neverTells;
  subscribeToEnrollmentChanges: Subscribe<EnrollmentChange> = neverTells;
  subscribeToIdentitySwitchRequired: Subscribe<AccountEvent> = neverTells;
  subscribeToPolicyChanges: Subscribe<PolicyChange> = neverTells;
  subscribeToWipeRequests: Subscribe<ManagedAccount> = neverTells;

  async isIntuneMAMEnabledForServer(_serverUrl: string): Promise<boolean> {
    return false;
  }

  async isManagedServer(_serverUrl: string): Promise<boolean> {
    return false;
  }

  async getPolicy(_serverUrl: string): Promise<IntunePolicy | null> {
    return null;
  }

  async getPendingWipes(): Promise<ManagedAccount[]> {
    return [];
  }

  async login(_serverUrl: string, _scopes: string[]): Promise<{accessToken: string; identity: unknown}> {
    throw new Error('IntuneManager: Intune library not available');
  }

  async enrollServer(_serverUrl: string, _identity: unknown): Promise<void> {}

  async unenrollServer(_serverUrl: string, _reason: {hasSessionExpired: boolean}): Promise<void> {}

  async setCurrentIdentity(_serverUrl: string): Promise<void> {}

  async cleanupAfterWipe(_oid: string): Promise<void> {}

  async reportWipeComplete(_oid: string, _success: boolean): Promise<void> {}
}

export const IntuneManager = new IntuneManagerSingleton();
