/** How the app was started, or why its route is being chosen anew. */
export const Launch = {
  AddServer: 'add-server',
  AddServerFromDeepLink: 'add-server-deeplink',
  DeepLink: 'deeplink',
  Normal: 'normal',
  Notification: 'notification',
} as const;

export type LaunchType = (typeof Launch)[keyof typeof Launch];
