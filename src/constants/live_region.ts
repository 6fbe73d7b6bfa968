// A notice that a screen reader speaks when it comes up. A browser goes by the role, Android by the region alone.

export const ALERT = {role: 'alert', accessibilityLiveRegion: 'assertive'} as const;

export const STATUS = {role: 'status', accessibilityLiveRegion: 'polite'} as const;
