export type SaveLocation = 'CameraRoll' | 'FilesApp';

export type IntunePolicy = {
  isPINRequired: boolean;
  isScreenCaptureAllowed: boolean;
  allowedSaveLocations: Record<SaveLocation, boolean>;
};

export const IntuneConditionalLaunchBlockedReasons = {
  LAUNCH_BLOCKED: 'launch_blocked',
  LAUNCH_CANCELED: 'launch_canceled',
} as const;

export const IntuneAuthRequiredReasons = {
  CONSENT_DENIED: 'consent_denied',
  AUTH_FAILED: 'auth_failed',
  TOKEN_REFRESH_FAILED: 'refresh_token_failed',
} as const;

/** One managed account, `oid`, and the servers that are signed in with it. */
export type ManagedAccount = {oid: string; serverUrls: string[]};

export type AccountEvent = ManagedAccount & {reason: string};
export type ComplianceFailure = AccountEvent & {errorTitle?: string; errorMessage?: string};
export type EnrollmentChange = {enrolled: boolean; reason?: string; serverUrls: string[]};
export type PolicyChange = {changed: boolean; removed: boolean; policy?: IntunePolicy; serverUrls: string[]};
