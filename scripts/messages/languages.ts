/** How a language is written in its catalogue. */
export type Language = {
  /** The name of the catalogue's file in src/assets/i18n, unless it is the code with ".json". */
  file?: string;
  /** This language must always be complete: whoever adds a text also writes it here. The others may lag behind. */
  isComplete?: true;
  /** A kind of English. Its catalogue holds only the texts that it writes differently. */
  isEnglish?: true;
  /** Texts that are right although they read as in English: loan words, and words that both languages spell alike. */
  sameAsEnglish: string[];
  /** The branches that a plural text must have. Without this, any of the language's own will do. */
  plurals?: Record<string, string>;
  /** Marks that the language does not use here. */
  never: RegExp;
  /** Texts whose code words or bold marks are not those of English. */
  ownMarks?: string[];
};

/** Names, which stay the same in every language. */
const NAMES = [
  'mobile.calls.foreground_service.title',
  'mobile.calls_bluetooth',
  ...['entraid', 'gitlab', 'google', 'openid', 'saml'].map((name) => `mobile.login_options.${name}`),
];
/**
 * Kept apart from LOAN_WORDS, which includes it, because Japanese takes these buttons and none of
 * the other loan words. An entry permits a text to read as in English but does not demand it, so a
 * translated button passes too. An id added here is excused in Japanese and in each language that
 * spreads LOAN_WORDS; to excuse it in one language, name it in that language's own list, as
 * Ukrainian and Vietnamese do with a single button.
 */
const OK_BUTTONS = [
  'ai_rewrite.error.ok',
  'logout.fail.ok',
  'magic_link.already_logged_in_error.ok',
  'mobile.oauth.something_wrong.okButton',
  'mobile.reset_status.alert_ok',
  'mobile.server_upgrade.button',
  'tactoras.not_enabled_or_unsupported.OK',
  'tactoras.only_runs_available.ok',
  'tactoras.retrospective_not_available.ok',
];
/** Words that most languages in Latin letters share with English. */
const LOAN_WORDS = [
  ...OK_BUTTONS,
  ...['channel_share.status.', 'mobile.set_status.', 'status_dropdown.set_', 'user_status.'].flatMap((id) => [
    `${id}offline`,
    `${id}online`,
  ]),
  'mobile.calls_headset',
  'mobile.calls_tablet',
  'notification_settings.mobile.offline',
  'post_info.agent',
  'post_info.bot',
  'post_info.system',
  'post_priority.label.important',
  'post_priority.label.urgent',
  'post_priority.picker.beta',
  'settings.about.app.version.value',
  'settings.about.server.version.value',
  'share_extension.server_label',
  'tab_bar.account',
  'thread.header.thread',
  'thread.header.thread_in',
  'user_status.title',
  'vesk.account.app_version',
];
/**
 * Wherever this text is fixed, =0 is among its branches, so a translation that leaves out the case
 * of zero is refused. =0 matches the number itself and goes before the plural categories: in
 * Ukrainian, where 0 would otherwise fall under `many`, it still takes the =0 branch.
 */
const PENDING = 'agents.tool_call.pending_decisions';
/**
 * Fixed branches can be fewer than the language has. Russian must have just `one` and `other`
 * here, so 2, which is `few` in Russian, is shown with `other`, and the words of that branch must
 * suit it. Ukrainian must add `few`, so there 2 has its own wording and 5 takes `other`.
 */
const REPLIES = 'agents.threads_list.reply_count';
/**
 * The branches can also be more than a language tells apart. Japanese and Korean have only the
 * category `other`, yet must have `one` here as well, while simplified Chinese must have `other`
 * alone. A change to the English branches does not change these lists: they are compared as they
 * stand.
 */
const MEMBERS = 'channel_header.member_count';
/**
 * Fixed in only a few languages. In the others the general rule holds, so Russian may use `few`
 * and `many` here, or `other` alone.
 */
const CONNECTIONS = 'channel_settings.shared_with_connections';

export const LANGUAGES: Record<string, Language> = {
  bg: {
    sameAsEnglish: [],
    never: /…| :/,
  },
  de: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'intro.channel_info',
      'about.tavrinelle',
      'channel_bookmark_add.link',
      'channel_info.draft_in_channel',
      'channel_info.position',
      'channel_into.convert_gm_to_channel.team_selector.label',
      'channel_modal.name',
      'channel_modal.optional',
      'tactoras.start_run.run_name_label',
      'user.settings.general.position',
    ],
    never: / :/,
  },
  'en-AU': {
    file: 'en_AU.json',
    isEnglish: true,
    sameAsEnglish: [],
    never: / :/,
  },
  es: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'channel_info.alertNo',
      'display_settings.tz.manual',
      'channel_share.error_title',
      'mobile.calls_end_permission_title',
      'mobile.calls_error_title',
      'mobile.channel_info.alertNo',
      'mobile.link.error.title',
      'rate.error.title',
      'screen.search.results.filter.audio',
      'snack.bar.default',
    ],
    never: / :/,
  },
  fa: {
    sameAsEnglish: [],
    never: / :/,
  },
  fr: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'general_settings.notifications',
      'generic.options',
      'notification_settings.mentions',
      'notification.kind',
      'screen.search.header.messages',
      'settings.notifications',
      'channel_info.notification.mention',
      'custom_status.expiry_dropdown.thirty_minutes',
      'agents.chat.title',
      'agents.citations.title',
      'agents.home_button.title',
      'channel_settings.configuration',
      'media.pause',
      'mobile.calls_participants',
      'mobile.routes.code.noLanguage',
      'mobile.translation.original_badge',
      'notification_settings.auto_responder.message',
      'post_priority.picker.label.important',
      'post_priority.picker.label.standard',
      'post_priority.picker.label.urgent',
      'screen.search.results.filter.audio',
      'screen.search.results.filter.code',
      'screen.search.results.filter.documents',
      'screen.search.results.filter.images',
      'snack.bar.plugin.toast',
      'suggestion.list',
      'suggestion.mention.agents',
      'tactora.participants',
      'tactoras.checklist_item.add.description_label',
      'tactoras.checklist_item.edit.description_label',
      'tactoras.post_update.option.15_minutes',
      'tactoras.post_update.option.30_minutes',
      'tactoras.select_user.participants',
      'tactoras.start_run.run_description_label',
      'tactoras.status_update_post.participants',
      'tactoras.tactora_run.participants',
      'tactoras.tactora_run.participants_title',
    ],
    // A no-break space must stand before each colon.
    never: /[^\u00a0]:(?!\/\/|\w)/,
  },
  hu: {
    sameAsEnglish: [],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :/,
  },
  it: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'channel_info.alertNo',
      'edit_server.display_help',
      'intro.channel_info',
      'login.password',
      'channel_bookmark_add.link',
      'channel_info.draft_in_channel',
      'channel_info.thread_in',
      'channel_into.convert_gm_to_channel.team_selector.label',
      'mobile.calls_thread',
      'mobile.channel_info.alertNo',
      'mobile.pdf_viewer.password',
      'screen.search.results.filter.audio',
      'settings.about.database',
      'settings.about.database.title',
      'tab_bar.home',
    ],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :/,
  },
  ja: {
    sameAsEnglish: OK_BUTTONS,
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :|["“”「」『』]/,
  },
  ko: {
    sameAsEnglish: [],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :|["“”、。：？]/,
  },
  nl: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'agents.chat.title',
      'agents.home_button.title',
      'channel_bookmark.add_edit.failed_desc',
      'channel_bookmark.delete.failed_detail',
      'channel_bookmark_add.link',
      'channel_info.draft_in_channel',
      'channel_into.convert_gm_to_channel.team_selector.label',
      'channel_modal.nameEx',
      'mobile.calls_host',
      'screen.search.results.filter.spreadsheets',
      'settings.about.database',
      'settings.about.database.title',
      'settings.notice_platform_link',
      'suggestion.mention.agents',
    ],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one other', [PENDING]: '=0 one other'},
    never: /…| :|["“”„]/,
  },
  pl: {
    sameAsEnglish: [...LOAN_WORDS, 'agents.channel_summary.since', 'channel_bookmark_add.link'],
    plurals: {
      [REPLIES]: 'one other',
      [MEMBERS]: 'one other',
      [CONNECTIONS]: 'one other',
      [PENDING]: '=0 one other',
    },
    never: / :|["“”„]/,
  },
  'pt-BR': {
    sameAsEnglish: [...LOAN_WORDS, 'channel_bookmark_add.link', 'display_settings.tz.manual'],
    plurals: {[MEMBERS]: 'one other'},
    never: /…| :|[“”‘’]/,
  },
  ro: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'channel_bookmark_add.link',
      'display_settings.tz.manual',
      'edit_server.display_help',
      'mobile.translation.original_badge',
      'notification_settings.calls.calm',
      'post_priority.picker.label.important',
      'post_priority.picker.label.standard',
      'post_priority.picker.label.urgent',
      'screen.search.results.filter.audio',
    ],
    never: / :/,
  },
  ru: {
    sameAsEnglish: [],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one few other', [PENDING]: '=0 one other'},
    never: /…| :|[“”„«»]/,
  },
  sv: {
    sameAsEnglish: [
      ...LOAN_WORDS,
      'channel_into.convert_gm_to_channel.team_selector.label',
      'settings.notice_platform_link',
    ],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one other', [PENDING]: '=0 one other'},
    never: /…| :|["“”]/,
  },
  tr: {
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
    sameAsEnglish: ['ai_rewrite.error.ok'],
    plurals: {[REPLIES]: 'one few other', [MEMBERS]: 'one few other', [PENDING]: '=0 one few other'},
    never: /…| :|["“”„«»’]/,
  },
  vi: {
    isComplete: true,
    sameAsEnglish: ['ai_rewrite.error.ok', 'login.email', 'user.settings.general.email'],
    plurals: {[REPLIES]: 'one other', [MEMBERS]: 'one other', [PENDING]: '=0 one other'},
    never: /…| [:?]|["“”]/,
    ownMarks: ['apps.error.parser.missing_source', 'apps.error.parser.missing_submit'],
  },
  'zh-CN': {
    sameAsEnglish: [],
    plurals: {
      [REPLIES]: 'one other',
      [MEMBERS]: 'other',
      [CONNECTIONS]: 'one other',
      [PENDING]: '=0 one other',
    },
    never: /\.\.\.|[!！你]|\p{Script=Han} ?[,.:?]/u,
  },
  'zh-TW': {
    sameAsEnglish: [],
    plurals: {[MEMBERS]: 'one other'},
    never: /[!！“”「」]|\p{Script=Han} ?[,:?]/u,
  },
};

/**
 * Gives ru.json for `ru` and en_AU.json for `en-AU`. The code must be a key of LANGUAGES, or
 * reading `file` throws; check.ts takes its codes from there, and translate.ts tests the code
 * before it calls this.
 */
export function catalogueFile(code: string): string {
  return LANGUAGES[code].file ?? `${code}.json`;
}

/** The English texts that a catalogue still lacks. */
export function missingTexts(catalogue: Record<string, string>, english: Record<string, string>): [string, string][] {
  // An empty text counts as lacking, just like an absent one, while names are left out because
  // they need no translation. The result is sorted by code units, the order that a translated
  // catalogue must keep. `isEnglish` plays no part here: for en-AU, translate.ts therefore lists
  // all that its catalogue does not hold, names aside, though such gaps are no fault. It is up to
  // the caller whether a missing text is a fault or only a hint.
  return Object.entries(english)
    .filter(([id]) => !catalogue[id] && !NAMES.includes(id))
    .sort(([a], [b]) => (a < b ? -1 : 1));
}
