export type Theme = {
  /** The name of a built-in theme, or "custom". A theme that a user has stored may lack it. */
  type?: string;
  sidebarBg: string;
  sidebarText: string;
  sidebarUnreadText: string;
  sidebarTextHoverBg: string;
  sidebarTextActiveBorder: string;
  sidebarTextActiveColor: string;
  /** Also the background of screen headers. */
  sidebarHeaderBg: string;
  sidebarHeaderTextColor: string;
  sidebarTeamBarBg: string;
  /** Also the colour of success. */
  onlineIndicator: string;
  awayIndicator: string;
  dndIndicator: string;
  /** The background of mention badges. */
  mentionBg: string;
  mentionColor: string;
  /** The main background of screens. */
  centerChannelBg: string;
  /** The main text colour. */
  centerChannelColor: string;
  newMessageSeparator: string;
  linkColor: string;
  buttonBg: string;
  buttonColor: string;
  errorTextColor: string;
  /** Behind text that mentions the user. */
  mentionHighlightBg: string;
  mentionHighlightLink: string;
  /** The name of a code-highlighting style. */
  codeTheme: string;
};

export type ThemeKey = 'vesk' | 'veskDark' | 'denim' | 'sapphire' | 'quartz' | 'indigo' | 'onyx';

/** In the order in which the settings offer them. */
export const THEMES: Readonly<Record<ThemeKey, Theme>> = {
  vesk: {
    type: 'VESK',
    sidebarBg: '#001f3f',
    sidebarText: '#ffffff',
    sidebarUnreadText: '#ffffff',
    sidebarTextHoverBg: '#0a3056',
    sidebarTextActiveBorder: '#1e9aae',
    sidebarTextActiveColor: '#ffffff',
    sidebarHeaderBg: '#001831',
    sidebarHeaderTextColor: '#ffffff',
    sidebarTeamBarBg: '#00142a',
    onlineIndicator: '#15803d',
    awayIndicator: '#b85e1a',
    dndIndicator: '#d32f2f',
    mentionBg: '#c62828',
    mentionColor: '#ffffff',
    centerChannelBg: '#ffffff',
    centerChannelColor: '#001f3f',
    newMessageSeparator: '#c62828',
    linkColor: '#1e488f',
    buttonBg: '#067c7b',
    buttonColor: '#ffffff',
    errorTextColor: '#d32f2f',
    mentionHighlightBg: '#ffefd1',
    mentionHighlightLink: '#1e488f',
    codeTheme: 'github',
  },
  veskDark: {
    type: 'VESK Tối',
    sidebarBg: '#00152b',
    sidebarText: '#ffffff',
    sidebarUnreadText: '#ffffff',
    sidebarTextHoverBg: '#0a2748',
    sidebarTextActiveBorder: '#25c0d9',
    sidebarTextActiveColor: '#ffffff',
    sidebarHeaderBg: '#00101f',
    sidebarHeaderTextColor: '#ffffff',
    sidebarTeamBarBg: '#000c18',
    onlineIndicator: '#3dd68c',
    awayIndicator: '#ffb020',
    dndIndicator: '#ff6b6b',
    mentionBg: '#c62828',
    mentionColor: '#ffffff',
    centerChannelBg: '#001f3f',
    centerChannelColor: '#d9f5f0',
    newMessageSeparator: '#ff6b6b',
    linkColor: '#9edbf2',
    buttonBg: '#35c8b4',
    buttonColor: '#001f3f',
    errorTextColor: '#ff6b6b',
    mentionHighlightBg: '#3a3220',
    mentionHighlightLink: '#9edbf2',
    codeTheme: 'monokai',
  },
  denim: {
    type: 'Denim',
    sidebarBg: '#1e325c',
    sidebarText: '#ffffff',
    sidebarUnreadText: '#ffffff',
    sidebarTextHoverBg: '#28427b',
    sidebarTextActiveBorder: '#5d89ea',
    sidebarTextActiveColor: '#ffffff',
    sidebarHeaderBg: '#192a4d',
    sidebarHeaderTextColor: '#ffffff',
    sidebarTeamBarBg: '#162545',
    onlineIndicator: '#3db887',
    awayIndicator: '#ffbc1f',
    dndIndicator: '#d24b4e',
    mentionBg: '#ffffff',
    mentionColor: '#1e325c',
    centerChannelBg: '#ffffff',
    centerChannelColor: '#3f4350',
    newMessageSeparator: '#cc8f00',
    linkColor: '#386fe5',
    buttonBg: '#1c58d9',
    buttonColor: '#ffffff',
    errorTextColor: '#d24b4e',
    mentionHighlightBg: '#ffd470',
    mentionHighlightLink: '#1b1d22',
    codeTheme: 'github',
  },
  sapphire: {
    type: 'Sapphire',
    sidebarBg: '#1543a3',
    sidebarText: '#ffffff',
    sidebarUnreadText: '#ffffff',
    sidebarTextHoverBg: '#2a58ba',
    sidebarTextActiveBorder: '#57b5f0',
    sidebarTextActiveColor: '#ffffff',
    sidebarHeaderBg: '#123b91',
    sidebarHeaderTextColor: '#ffffff',
    sidebarTeamBarBg: '#123582',
    onlineIndicator: '#3db887',
    awayIndicator: '#ffbc1f',
    dndIndicator: '#d24b4e',
    mentionBg: '#ffffff',
    mentionColor: '#174ab5',
    centerChannelBg: '#ffffff',
    centerChannelColor: '#3f4350',
    newMessageSeparator: '#15b7b7',
    linkColor: '#1c58d9',
    buttonBg: '#1c58d9',
    buttonColor: '#ffffff',
    errorTextColor: '#d24b4e',
    mentionHighlightBg: '#7ff0f0',
    mentionHighlightLink: '#0d6e6e',
    codeTheme: 'github',
  },
  quartz: {
    type: 'Quartz',
    sidebarBg: '#f4f4f6',
    sidebarText: '#1f2228',
    sidebarUnreadText: '#1f2228',
    sidebarTextHoverBg: '#e8eaed',
    sidebarTextActiveBorder: '#32a4ec',
    sidebarTextActiveColor: '#1f2228',
    sidebarHeaderBg: '#ebecef',
    sidebarHeaderTextColor: '#1f2228',
    sidebarTeamBarBg: '#e5e7eb',
    onlineIndicator: '#3db887',
    awayIndicator: '#f5ab07',
    dndIndicator: '#d24b4e',
    mentionBg: '#1c58d9',
    mentionColor: '#ffffff',
    centerChannelBg: '#ffffff',
    centerChannelColor: '#3f4350',
    newMessageSeparator: '#15b7b7',
    linkColor: '#1c58d9',
    buttonBg: '#1c58d9',
    buttonColor: '#ffffff',
    errorTextColor: '#d24b4e',
    mentionHighlightBg: '#7ff0f0',
    mentionHighlightLink: '#0d6e6e',
    codeTheme: 'github',
  },
  indigo: {
    type: 'Indigo',
    sidebarBg: '#151e32',
    sidebarText: '#ffffff',
    sidebarUnreadText: '#ffffff',
    sidebarTextHoverBg: '#222c3f',
    sidebarTextActiveBorder: '#4a7ce8',
    sidebarTextActiveColor: '#ffffff',
    sidebarHeaderBg: '#182339',
    sidebarHeaderTextColor: '#ffffff',
    sidebarTeamBarBg: '#1c2740',
    onlineIndicator: '#3db887',
    awayIndicator: '#f5ab00',
    dndIndicator: '#d24b4e',
    mentionBg: '#4a7ce8',
    mentionColor: '#ffffff',
    centerChannelBg: '#111827',
    centerChannelColor: '#dddfe4',
    newMessageSeparator: '#81a3ef',
    linkColor: '#5d89ea',
    buttonBg: '#4a7ce8',
    buttonColor: '#ffffff',
    errorTextColor: '#d24b4e',
    mentionHighlightBg: '#133a91',
    mentionHighlightLink: '#a4f4f4',
    codeTheme: 'solarized-dark',
  },
  onyx: {
    type: 'Onyx',
    sidebarBg: '#202228',
    sidebarText: '#ffffff',
    sidebarUnreadText: '#ffffff',
    sidebarTextHoverBg: '#25262a',
    sidebarTextActiveBorder: '#4a7ce8',
    sidebarTextActiveColor: '#ffffff',
    sidebarHeaderBg: '#24272d',
    sidebarHeaderTextColor: '#ffffff',
    sidebarTeamBarBg: '#292c33',
    onlineIndicator: '#3db887',
    awayIndicator: '#f5ab00',
    dndIndicator: '#d24b4e',
    mentionBg: '#4b7ce7',
    mentionColor: '#ffffff',
    centerChannelBg: '#191b1f',
    centerChannelColor: '#e3e4e8',
    newMessageSeparator: '#1adbdb',
    linkColor: '#5d89ea',
    buttonBg: '#4a7ce8',
    buttonColor: '#ffffff',
    errorTextColor: '#da6c6e',
    mentionHighlightBg: '#0d6e6e',
    mentionHighlightLink: '#a4f4f4',
    codeTheme: 'monokai',
  },
};
