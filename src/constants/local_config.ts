const defaults = {
  /** Where single sign-on returns to; the server must allow both. The second serves beta builds. */
  AuthUrlScheme: 'tavrinelle-auth://',
  AuthUrlSchemeDev: 'tavrinelle-auth-beta://',
  /** A build is a beta when its application id holds this. */
  BetaMarker: 'beta',

  /** Locks the app to the default server. */
  AutoSelectServerUrl: false,
  /** Offered at the sign-in, and the only server for the staff login. */
  DefaultServerUrl: '',
  DefaultServerName: '',
  CustomRequestHeaders: {} as Record<string, string>,

  ShowOnboarding: true,
  ShowReview: true,

  CollectNetworkMetrics: false,
  EnablePostListPerformance: false,
  SentryEnabled: false,
  SentryDsnAndroid: '',
  SentryOptions: {} as {severityLevelFilter?: string[]} & Record<string, unknown>,

  VideoHost: 'youtube.com',
  VideoShortHost: 'youtu.be',
  VideoThumbnailHost: 'i.ytimg.com',

  ServerNoticeURL: 'https://example.com/notices/server',
  MobileNoticeURL: 'https://example.com/notices/mobile',
  TermsOfServiceURL: 'https://example.com/terms',
  PrivacyPolicyURL: 'https://example.com/privacy',
  FeedbackForumURL: 'https://example.com/feedback',
  ReportAProblemURL: 'https://example.com/report',
  ReportAProblemEmail: 'support@example.com',
};

/** The settings of a build. To replace some: `EXPO_PUBLIC_LOCAL_CONFIG='{"ShowReview": false}'` while building. */
export const LocalConfig: typeof defaults = {...defaults, ...JSON.parse(process.env.EXPO_PUBLIC_LOCAL_CONFIG || '{}')};

export const ExternalLinks = {
  FEEDBACK_FORUM: LocalConfig.FeedbackForumURL,
  PRIVACY_POLICY: LocalConfig.PrivacyPolicyURL,
  TERMS_OF_SERVICE: LocalConfig.TermsOfServiceURL,
} as const;

export const DEFAULT_REPORT_A_PROBLEM_EMAIL = LocalConfig.ReportAProblemEmail;
