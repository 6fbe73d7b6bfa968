/**
 * A warning that a screen reader speaks at once when it comes up. A browser goes by the role, Android by the region
 * alone. For other notices there is `useAnnouncement`.
 */
export const ALERT = {role: 'alert', accessibilityLiveRegion: 'assertive'} as const;
