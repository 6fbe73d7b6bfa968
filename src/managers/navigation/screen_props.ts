import type {DraftScreenTab, DraftType} from '@/constants/draft';
import type {LaunchType} from '@/constants/launch';
import type {ScreenName, Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import type {Agent} from '@/types/agent';
import type {AppContext, AppForm} from '@/types/app';
import type {RawChannelBookmark} from '@/types/bookmark';
import type {ClientConfig} from '@/types/config';
import type {FileInfo} from '@/types/file';
import type {GalleryItem} from '@/types/gallery';
import type {InteractiveDialogConfig} from '@/types/integration';
import type {NotificationWithData} from '@/types/notification';
import type {PostPriority, RawPost} from '@/types/post';
import type {RawTactora} from '@/types/tactora';
import type {RawTeam} from '@/types/team';
import type {ParsedDeepLink} from '@/utils/deep_links';
import type {SignOnType} from '@/utils/login_options';

import type {SelectorOption} from './callbacks';

/** The props of each screen. When a browser reloads the page, only ids, numbers and flags are left of them. */
interface ScreenProps {
  [Screens.ABOUT]: {headerTitle: string};
  [Screens.ACCOUNT]: TabProps;
  [Screens.AGENTS_REWRITE_OPTIONS]: {originalMessage: string};
  [Screens.AGENTS_SELECTOR]: {agents: Agent[]; selectedAgentId: string};
  [Screens.APPS_FORM]: AppsFormProps;
  [Screens.CALL_HOST_CONTROLS]: {sessionId: string};
  [Screens.CHANNEL_ADD_MEMBERS]: {channelId: string; displayName?: string; inModal: boolean};
  [Screens.CHANNEL_BOOKMARK]: ChannelBookmarkProps;
  [Screens.CHANNEL_CONFIGURATION]: {channelId: string; subtitle: string};
  [Screens.CHANNEL_FILES]: {channelId: string; displayName: string};
  [Screens.CHANNEL_INFO]: {channelId: string; title: string};
  [Screens.CHANNEL_LIST]: TabProps & Partial<LaunchProps>;
  [Screens.CHANNEL_NOTIFICATION_PREFERENCES]: {channelId: string; displayName: string};
  [Screens.CHANNEL_SETTINGS]: {channelId: string; subtitle: string};
  [Screens.CHANNEL_SHARE]: {channelId: string; displayName: string};
  [Screens.CODE]: {code: string; language: string; title: string};
  [Screens.CONVERT_GM_TO_CHANNEL]: {channelId: string};
  [Screens.CREATE_OR_EDIT_CHANNEL]: {channelId?: string; headerOnly?: boolean; title?: string};
  [Screens.CUSTOM_STATUS_CLEAR_AFTER]: {initialDuration: string};
  [Screens.DATA_ERASED]: {serverUrl: string; displayName: string};
  [Screens.DIALOG_ROUTER]: {config: InteractiveDialogConfig; channelId: string};
  [Screens.DRAFT_SCHEDULED_POST_OPTIONS]: {draftId: string; draftType: DraftType};
  [Screens.EDIT_POST]: {postId: string; canDelete: boolean; files?: FileInfo[]};
  [Screens.EDIT_SERVER]: {serverId: string};
  [Screens.EMOJI_PICKER]: DefaultImage;
  [Screens.FORGOT_PASSWORD]: {serverUrl: string; isModal?: boolean; theme?: Theme};
  [Screens.GALLERY]: GalleryProps;
  [Screens.GLOBAL_DRAFTS]: {initialTab?: DraftScreenTab};
  [Screens.HOME]: Partial<LaunchProps>;
  [Screens.INTEGRATION_SELECTOR]: IntegrationSelectorProps;
  [Screens.LATEX]: {content: string; title: string};
  [Screens.LOGIN]: SignInProps;
  [Screens.MANAGE_CHANNEL_MEMBERS]: {channelId: string; displayName: string};
  [Screens.MENTIONS]: TabProps;
  [Screens.MFA]: SignInProps & {loginId: string; password: string};
  [Screens.ONBOARDING]: Partial<LaunchProps> & {theme?: Theme};
  [Screens.PDF_VIEWER]: {
    title: string;
    allowPdfLinkNavigation: boolean;
    fileId?: string;
    postId?: string;
    filePath: string;
  };
  [Screens.PERMALINK]: {postId: string; teamName?: string};
  [Screens.PINNED_MESSAGES]: {channelId: string; displayName: string};
  [Screens.POST_OPTIONS]: PostOptionsProps;
  [Screens.POST_PRIORITY_PICKER]: {postPriority?: PostPriority};
  [Screens.REACTIONS]: {postId: string; initialEmoji: string; location: ScreenName};
  [Screens.REPORT_PROBLEM]: {title: string};
  [Screens.RESCHEDULE_DRAFT]: {draftId: string};
  [Screens.SAVED_MESSAGES]: TabProps;
  [Screens.SEARCH]: TabProps & {searchTerm?: string; teamId?: string};
  [Screens.SELECT_TEAM]: Partial<LaunchProps>;
  [Screens.SERVER]: Partial<LaunchProps> & {isModal?: boolean; isStackRoot?: boolean; theme?: Theme};
  [Screens.SETTINGS_DISPLAY_TIMEZONE_SELECT]: {currentTimezone: string};
  [Screens.SETTINGS_NOTIFICATION_MENTION]: {title: string};
  [Screens.SHOW_TRANSLATION]: {postId: string};
  [Screens.SSO]: SignInProps & {ssoType: SignOnType};
  [Screens.TACTORAS_CREATE_QUICK_CHECKLIST]: {channelId: string; channelName: string};
  [Screens.TACTORAS_RUNS]: {channelId: string; channelName: string};
  [Screens.TACTORAS_SELECT_DATE]: {subtitle: string; selectedDate?: number};
  [Screens.TACTORAS_SELECT_TACTORA]: {channelId: string};
  [Screens.TACTORAS_START_A_RUN]: {tactora: RawTactora; channelId: string};
  [Screens.TACTORA_ADD_CHECKLIST_ITEM]: {subtitle: string};
  [Screens.TACTORA_EDIT_CHECKLIST_ITEM]: {subtitle: string; currentTitle: string; currentDescription: string};
  [Screens.TACTORA_EDIT_COMMAND]: {subtitle: string; channelId: string; savedCommand: string};
  [Screens.TACTORA_POST_UPDATE]: {tactoraRunId: string};
  [Screens.TACTORA_RENAME_CHECKLIST]: {subtitle: string; currentTitle: string};
  [Screens.TACTORA_RENAME_RUN]: TactoraRenameRunProps;
  [Screens.TACTORA_RUN]: {tactoraRunId: string};
  [Screens.TACTORA_SELECT_USER]: {
    runName: string;
    channelId: string;
    title: string;
    participantIds: readonly string[];
    selected?: string;
  };
  [Screens.TEAM_SELECTOR_LIST]: {teams: RawTeam[]};
  [Screens.THREAD]: {rootId?: string; channelName?: string; title?: string};
  [Screens.THREAD_OPTIONS]: {threadId: string};
  [Screens.USER_PROFILE]: UserProfileProps;
}

type AppsFormProps = {
  form: AppForm;
  context: AppContext;
  /** The thread in which the app posts. If not given, it posts in the channel. */
  rootId?: string;
};

type ChannelBookmarkProps = {
  channelId: string;
  ownerId: string;
  type: RawChannelBookmark['type'];
  /** The bookmark to edit. If not given, a new one is added. */
  bookmark?: RawChannelBookmark;
  file?: FileInfo;
  canDeleteBookmarks?: boolean;
  title?: string;
};

/** The picture of something that has no emoji. The picker offers it first, with the empty name. */
export type DefaultImage = {file?: FileInfo; imageUrl?: string};

type GalleryProps = {
  /** Names the thumbnails: see `useGalleryItem`. */
  galleryIdentifier: string;
  initialIndex: number;
  items: readonly GalleryItem[];
  /** For the user's own unsent files. */
  hideActions: boolean;
};

type IntegrationSelectorProps = {
  title: string;
  /** 'users', 'channels' or 'dynamic'; anything else means `options`. */
  dataSource?: string;
  /** The channels of its team are offered. */
  channelId?: string;
  options?: Partial<SelectorOption>[];
  isMultiselect?: boolean;
  /** The ids or values that a multi-select starts with. */
  selected?: string | string[];
};

export type LaunchProps = {
  launchType: LaunchType;
  /** This launch has started the process. */
  coldStart?: boolean;
  serverUrl?: string;
  displayName?: string;
  /** The link or notification leads to no server that the user is signed in to. */
  launchError?: boolean;
  extra?: ParsedDeepLink | NotificationWithData;
};

type PostOptionsProps = {
  sourceScreen: ScreenName;
  postId?: string;
  /** A row of combined activities, not an id. Its last post decides what is allowed. All are deleted together. */
  post?: RawPost;
  showAddReaction?: boolean;
};

/** The props of all screens for signing in. Each passes them on to the next, and the home uses those of the launch. */
export type SignInProps = Partial<Pick<LaunchProps, 'extra' | 'launchError' | 'launchType'>> & {
  serverUrl: string;
  serverDisplayName: string;
  serverPreauthSecret?: string;
  config: ClientConfig;
  isModal?: boolean;
  /** The first screen of the modal that adds a server. */
  isStackRoot?: boolean;
  theme?: Theme;
};

/** The side from which a tab of the home comes in. */
type TabProps = {direction?: 'left' | 'right'};

type TactoraRenameRunProps = {
  tactoraRunId: string;
  currentTitle: string;
  currentSummary: string;
  /** Older versions of the plugin refuse a change of the summary. */
  canEditSummary: boolean;
};

type UserProfileProps = {
  /** If not given, the active server. */
  serverUrl?: string;
  userId: string;
  location: ScreenName;
  channelId?: string;
  /** The address of a webhook's own picture. Empty for the icon of all webhooks. */
  userIconOverride?: string;
  usernameOverride?: string;
  manageMode?: boolean;
  canManageAndRemoveMembers?: boolean;
};

export type ScreenWithoutProps = Exclude<ScreenName, keyof ScreenProps>;

type NoProps = Record<string, never>;

type Takers = {
  [Screen in ScreenName]: (props: Screen extends keyof ScreenProps ? ScreenProps[Screen] : NoProps) => void;
};

/** The props of a screen. For a union of screens, only props that fit all of them. */
export type PropsOf<Screen extends ScreenName> = Takers[Screen] extends (props: infer Props extends object) => void
  ? Props
  : never;

/** The arguments after a screen's name where it is opened: its props, which may be left out if none is required. */
export type Opening<Screen extends ScreenName> =
  NoProps extends PropsOf<Screen> ? [props?: PropsOf<Screen>] : [props: PropsOf<Screen>];

/** The screens that may be opened without props. */
export type PlainScreen = {[Screen in ScreenName]: NoProps extends PropsOf<Screen> ? Screen : never}[ScreenName];
