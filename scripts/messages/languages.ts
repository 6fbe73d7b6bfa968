/** What a translated catalogue holds, and how its language is written there. */
export type Language = {
  /** The catalogue's file in src/assets/i18n, where it is not the code with ".json". */
  file?: string;
  /** Texts that stay English, among those up to the last id. A final star stands for any end. */
  lacking: string[];
  lastId: string;
  /** Whoever adds a text also writes it in this language. */
  isComplete?: true;
  /** Texts that stand in the catalogue with no words yet: how many there may be, and which there must be. */
  empty?: {most: number; always?: string[]};
  /** Texts that are right although they read as in English: loan words, and words that both languages spell alike. */
  sameAsEnglish: string[] | 'any';
  /** The branches of a plural text, where they are fixed. Else they are free among the language's own. */
  plurals?: Record<string, string>;
  /** Marks that the language does not use here. */
  never: RegExp;
  /** Texts whose code words or bold marks are not those of English. */
  ownMarks?: string[];
};

const UNUSED_ABOUT = ['about.planNameLearn', 'about.tavrinelle'];
const NOWHERE = [
  'apps.error.network.no_server',
  'channel_info.draft_in_channel',
  'channel_info.draft_to_user',
  'channel_info.thread_in',
];
const AGENT_REMINDER = ['agents.agent_mention_reminder_*'];
const ALL_TOOLS = [
  'agents.tool_call.accept_all',
  'agents.tool_call.auto_approved_badge',
  'agents.tool_call.reject_all',
];
const LACKING_IN_MOST = [...UNUSED_ABOUT, ...NOWHERE, ...AGENT_REMINDER, ...ALL_TOOLS];
const RESET_POSTS = ['channel_info.reset_posts*'];
const AUTO_TRANSLATION = ['channel_info.my_autotranslation*', 'channel_info.turn_off_auto_translation*'];
const SETTINGS_AND_SHARING = ['channel_info.channel_settings', 'channel_settings.*', 'channel_share.*'];
const AGENTS = ['agents.*', 'ai_rewrite.*'];
const DATES_AND_DRAFTS = ['connection_banner.*', 'date_time_selector.*', 'drafts_tab.*'];
const WITHOUT_AGENTS = [
  ...UNUSED_ABOUT,
  ...NOWHERE,
  ...AGENTS,
  ...SETTINGS_AND_SHARING,
  ...AUTO_TRANSLATION,
  ...RESET_POSTS,
  'attachment.*',
  'burn_on_read.*',
];
const OLDER_CHANNEL_INFO = [
  'apps.binding.default_button_name',
  'apps.error.parser.missing_field_name',
  'audio.*',
  'calls.join_call_avatars.bottom_sheet_title',
  'channel_add_members.*',
  'channel_bookmark.*',
  'channel_bookmark_add.*',
  'channel_files.*',
  'channel_info.add_bookmark*',
  'channel_info.add_members',
  'channel_info.channel_auto_follow_threads*',
  'channel_info.channel_files',
  'channel_info.convert_gm_to_channel*',
  'channel_info.copy_purpose_text',
  'channel_info.scheduled',
  'channel_into.*',
  'channel_notification_preferences.*',
];
const WITHOUT_DRAFTS = [
  ...WITHOUT_AGENTS,
  ...DATES_AND_DRAFTS,
  'calls.join_call_avatars.bottom_sheet_title',
  'channel.*',
  'channel_info.scheduled',
  'custom_emoji_picker.search.no_results',
  'date.unknown',
  'draft.*',
  'drafts',
  'drafts.*',
  'edit_post.delete_file*',
  'emoji_picker.default',
  'extension.zero_persistence_servers.*',
  'gallery.only_pdf',
  'gallery.unsupported_and_blocked_download',
  'general_settings.download_logs',
];
const APPS_AND_DIALOGS = [
  'apps.binding.default_button_name',
  'apps.error.parser.missing_field_name',
  'audio.*',
  'inline_action_button.*',
  'interactive_dialog.error.*',
  'interactive_dialog.refresh_failed',
  'interactive_dialog.submission_failed*',
  'interactive_messages.*',
];
const IOS_AND_NAMES = [
  'mobile.calls.foreground_service.title',
  'mobile.calls_bluetooth',
  'mobile.ios.*',
  ...['entraid', 'gitlab', 'google', 'openid', 'saml'].map((name) => `mobile.login_options.${name}`),
];
/** Words that most languages in Latin letters share with English. */
const LOAN_WORDS = [
  ...['mobile.set_status.', 'status_dropdown.set_', 'user_status.'].flatMap((id) => [`${id}offline`, `${id}online`]),
  'post_info.bot',
  'post_info.system',
  'post_priority.label.important',
  'post_priority.label.urgent',
  'tab_bar.account',
  'thread.header.thread',
  'thread.header.thread_in',
  'user_status.title',
  'vesk.account.app_version',
];
const PENDING = 'agents.tool_call.pending_decisions';
const REPLIES = 'agents.threads_list.reply_count';
const MEMBERS = 'channel_header.member_count';
const CONNECTIONS = 'channel_settings.shared_with_connections';

export const LANGUAGES: Record<string, Language> = {
  bg: {
    lastId: 'mobile.create_post.read_only',
    lacking: [...WITHOUT_AGENTS, ...OLDER_CHANNEL_INFO, ...DATES_AND_DRAFTS],
    empty: {most: 288, always: ['account.logout', MEMBERS]},
    sameAsEnglish: [],
    never: /…| :/,
  },
  de: {
    lastId: 'channel_notification_preferences.reset_default',
    lacking: [...NOWHERE, ...AGENT_REMINDER, ...ALL_TOOLS],
    sameAsEnglish: [
      ...LOAN_WORDS,
      'intro.channel_info',
      'about.tavrinelle',
      'ai_rewrite.error.ok',
      'channel_bookmark_add.link',
      'channel_info.position',
      'channel_into.convert_gm_to_channel.team_selector.label',
      'channel_modal.name',
      'channel_modal.optional',
    ],
    never: / :/,
  },
  'en-AU': {
    file: 'en_AU.json',
    lastId: 'channel_share.unshare_confirm_message',
    lacking: [...NOWHERE, ...AGENT_REMINDER, ...ALL_TOOLS],
    sameAsEnglish: 'any',
    never: / :/,
  },
  es: {
    lastId: 'extension.no_memberships.title',
    lacking: [...WITHOUT_AGENTS, ...DATES_AND_DRAFTS, 'apps.binding.default_button_name'],
    sameAsEnglish: [...LOAN_WORDS, 'channel_info.alertNo', 'display_settings.tz.manual'],
    never: / :/,
  },
  fa: {
    lastId: 'invite.summary.some_not_sent',
    lacking: [...WITHOUT_AGENTS, ...OLDER_CHANNEL_INFO, ...DATES_AND_DRAFTS],
    empty: {most: 24},
    sameAsEnglish: [],
    never: / :/,
  },
  fr: {
    lastId: 'extension.no_memberships.title',
    lacking: [
      ...WITHOUT_AGENTS,
      ...DATES_AND_DRAFTS,
      'apps.error.parser.missing_field_name',
      'calls.join_call_avatars.bottom_sheet_title',
      'channel_info.scheduled',
    ],
    sameAsEnglish: [
      ...LOAN_WORDS,
      'general_settings.notifications',
      'generic.options',
      'notification_settings.mentions',
      'screen.search.header.messages',
      'settings.notifications',
      'channel_info.notification.mention',
      'custom_status.expiry_dropdown.thirty_minutes',
    ],
    // A no-break space stands there.
    never: /[^\u00a0]:(?!\/\/|\w)/,
  },
  hu: {
    lastId: 'custom_status.suggestions.title',
    lacking: [
      ...LACKING_IN_MOST,
      ...SETTINGS_AND_SHARING,
      ...AUTO_TRANSLATION,
      ...RESET_POSTS,
      REPLIES,
      PENDING,
      'agents.tool_call.approval_warning',
      'ai_rewrite.elaborate',
      'attachment.footerIconAltText',
      'channel.*',
      'channel_bookmark.delete.failed_*',
      'channel_bookmark.delete.yes',
      'channel_bookmark.edit.*',
      'channel_bookmark.edit_option',
      'channel_bookmark.share_option',
      'channel_info.add_bookmark*',
      'channel_info.channel_auto_follow_threads_failed',
      'channel_info.convert_gm_to_channel.warning.bodyXXXX',
      'channel_info.scheduled',
      'connection_banner.connected',
      'connection_banner.connecting',
      'connection_banner.not_connected',
      'connection_banner.not_reachable',
    ],
    empty: {
      most: 7,
      always: [
        'channel_info.archive_description.cannot_view_archived',
        'channel_info.convert_private_description',
        'channel_info.leave_private_channel',
        'channel_info.leave_public_channel',
        'channel_info.unarchive_description',
        'channel_info.unarchive_failed',
        'channel_modal.headerHelp',
      ],
    },
    sameAsEnglish: ['ai_rewrite.error.ok'],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :/,
  },
  it: {
    lastId: 'intro.welcome.private',
    lacking: [
      ...WITHOUT_DRAFTS,
      ...APPS_AND_DIALOGS,
      'channel_bookmark.add.failed_title',
      'channel_bookmark.add.file_uploading',
      'channel_bookmark.delete.confirm*',
      'channel_bookmark.delete.failed_title',
      'channel_bookmark.edit.failed_title',
      'channel_bookmark_add.link.*',
      'channel_info.add_bookmark',
      'channel_info.add_bookmark.max_reached',
      'channel_info.channel_auto_follow_threads*',
      'channel_info.convert_gm_to_channel.conversion_error',
      'channel_info.convert_gm_to_channel.loading.footer',
      'channel_info.convert_gm_to_channel.warning*',
      'channel_info.copy_purpose_text',
      'channel_into.*',
      'intro.group_message.*',
    ],
    sameAsEnglish: [
      ...LOAN_WORDS,
      'apps.error.parser.no_bindings',
      'channel_info.alertNo',
      'channel_notification_preferences.default',
      'display_settings.tz.auto',
      'edit_server.display_help',
      'general_settings.display',
      'intro.channel_info',
      'login.password',
    ],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :/,
  },
  ja: {
    lastId: 'combined_system_message.removed_from_team.one',
    lacking: [...WITHOUT_AGENTS],
    sameAsEnglish: [],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :|["“”「」『』]/,
  },
  ko: {
    lastId: 'draft.options.reschedule.title',
    lacking: [
      ...WITHOUT_AGENTS,
      'connection_banner.slow',
      'custom_emoji_picker.search.no_results',
      'date_time_selector.*',
    ],
    sameAsEnglish: [],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :|["“”、。：？]/,
    ownMarks: ['apps.error.parser.multiple_equal'],
  },
  nl: {
    lastId: 'channel_settings.share_with_connected_workspaces_load_error',
    lacking: LACKING_IN_MOST,
    sameAsEnglish: [
      ...LOAN_WORDS,
      'agents.chat.title',
      'agents.home_button.title',
      'ai_rewrite.error.ok',
      'alert.push_proxy.button',
      'channel_bookmark.add_edit.failed_desc',
      'channel_bookmark.delete.failed_detail',
      'channel_bookmark_add.link',
      'channel_into.convert_gm_to_channel.team_selector.label',
      'channel_modal.nameEx',
    ],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one other', [PENDING]: '=0 one other'},
    never: /…| :|["“”„]/,
  },
  pl: {
    lastId: 'channel_share.no_workspaces_sharing_this_channel',
    lacking: [...LACKING_IN_MOST, ...RESET_POSTS, 'agents.conversation.load_error', 'attachment.*'],
    sameAsEnglish: [...LOAN_WORDS, 'agents.channel_summary.since', 'ai_rewrite.error.ok', 'channel_bookmark_add.link'],
    plurals: {
      [REPLIES]: 'one other',
      [MEMBERS]: 'one other',
      [CONNECTIONS]: 'one other',
      [PENDING]: '=0 one other',
    },
    never: / :|["“”„]/,
  },
  'pt-BR': {
    lastId: 'general_settings.report_problem',
    lacking: WITHOUT_DRAFTS,
    empty: {
      most: 7,
      always: [
        'find_channels.open_dm',
        'find_channels.title',
        'gallery.copy_link.failed',
        'gallery.downloading',
        'gallery.image_saved',
        'gallery.opening',
        'gallery.unsupported',
      ],
    },
    sameAsEnglish: [...LOAN_WORDS, 'channel_bookmark_add.link', 'display_settings.tz.manual'],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :|[“”‘’]/,
  },
  ro: {
    lastId: 'custom_status.suggestions.title',
    lacking: [...UNUSED_ABOUT, ...NOWHERE],
    sameAsEnglish: [...LOAN_WORDS],
    never: / :/,
  },
  ru: {
    lastId: 'channel_info.header',
    lacking: LACKING_IN_MOST,
    sameAsEnglish: [],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one few other', [PENDING]: '=0 one other'},
    never: /…| :|[“”„«»]/,
  },
  sv: {
    lastId: 'create_direct_message.title',
    lacking: [
      ...LACKING_IN_MOST,
      ...RESET_POSTS,
      'agents.tool_call.approval_warning',
      'agents.tool_call.review_tool_response',
      'ai_rewrite.custom_prompt',
      'ai_rewrite.error.title',
      'ai_rewrite.fix_spelling',
      'ai_rewrite.generate_prompt',
      'attachment.*',
      'burn_on_read.*',
      'channel_info.my_autotranslation_failed',
      'channel_info.my_autotranslation_language_not_supported',
      'channel_info.turn_off_auto_translation.description',
      'channel_settings.channel_autotranslation_*',
      'channel_settings.configuration',
      'channel_settings.share*',
      'channel_share.*',
    ],
    sameAsEnglish: [
      ...LOAN_WORDS,
      'ai_rewrite.error.ok',
      'channel_info.position',
      'channel_into.convert_gm_to_channel.team_selector.label',
    ],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one other', [PENDING]: '=0 one other'},
    never: /…| :|["“”]/,
  },
  tr: {
    lastId: 'channel_share.remove',
    lacking: [...LACKING_IN_MOST, ...RESET_POSTS, 'agents.conversation.load_error', 'attachment.*'],
    sameAsEnglish: [...LOAN_WORDS],
    plurals: {
      [REPLIES]: 'one other',
      [MEMBERS]: 'one other',
      [CONNECTIONS]: 'one other',
      [PENDING]: '=0 one other',
    },
    never: / :|["“”'’]/,
  },
  uk: {
    lastId: 'channel_info.edit_header',
    lacking: LACKING_IN_MOST,
    sameAsEnglish: ['ai_rewrite.error.ok'],
    plurals: {[REPLIES]: 'one few other', [MEMBERS]: 'one few other', [PENDING]: '=0 one few other'},
    never: /…| :|["“”„«»’]/,
  },
  vi: {
    lastId: 'your.servers',
    lacking: [...UNUSED_ABOUT, ...NOWHERE, ...IOS_AND_NAMES],
    isComplete: true,
    sameAsEnglish: ['ai_rewrite.error.ok', 'login.email', 'user.settings.general.email'],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one other', [PENDING]: '=0 one other'},
    never: /…| [:?]|["“”]/,
    ownMarks: ['apps.error.parser.missing_source', 'apps.error.parser.missing_submit'],
  },
  'zh-CN': {
    lastId: 'combined_system_message.joined_channel.one_you',
    lacking: LACKING_IN_MOST,
    sameAsEnglish: [],
    plurals: {
      [REPLIES]: 'one other',
      [MEMBERS]: 'other',
      [CONNECTIONS]: 'one other',
      [PENDING]: '=0 one other',
    },
    never: /\.\.\.|[!！你]|\p{Script=Han} ?[,.:?]/u,
    ownMarks: ['apps.error.form.no_lookup', 'apps.error.form.no_source'],
  },
  'zh-TW': {
    lastId: 'intro.group_message.muted',
    lacking: [...WITHOUT_DRAFTS, ...APPS_AND_DIALOGS],
    sameAsEnglish: [],
    plurals: {[MEMBERS]: 'one other'},
    never: /[!！“”「」]|\p{Script=Han} ?[,:?]/u,
  },
};

export function catalogueFile(code: string): string {
  return LANGUAGES[code].file ?? `${code}.json`;
}

/** The English texts that the catalogue of a language may translate. */
export function textsToTranslate(language: Language, english: Record<string, string>): [string, string][] {
  return Object.entries(english)
    .filter(([id]) => !staysEnglish(id, language))
    .sort(([a], [b]) => (a < b ? -1 : 1));
}

export function staysEnglish(id: string, {lacking, lastId}: Language): boolean {
  const matches = (pattern: string) => (pattern.endsWith('*') ? id.startsWith(pattern.slice(0, -1)) : id === pattern);
  return id <= lastId && lacking.some(matches);
}
