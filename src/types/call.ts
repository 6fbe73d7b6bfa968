/** The calls plugin's settings. A flag that is missing is off. */
export type RawCallsConfig = {
  AllowEnableCalls?: boolean;
  DefaultEnabled?: boolean;
  EnableAV1?: boolean;
  EnableDCSignaling?: boolean;
  EnableRecordings?: boolean;
  EnableRinging?: boolean;
  EnableSimulcast?: boolean;
  EnableTranscriptions?: boolean;
  GroupCallsAllowed?: boolean;
  HostControlsAllowed?: boolean;
  ICEServers?: string[] | null;
  ICEServersConfigs?: IceServer[] | null;
  /** 0 means no limit. */
  MaxCallParticipants?: number;
  NeedsTURNCredentials?: boolean;
};

export type CallsVersion = {version?: string; rtcd_version?: string};

export type IceServer = {urls: string | string[]; username?: string; credential?: string};

/** Without `enabled` the server's default holds in the channel. */
export type RawChannelCall = {channel_id: string; call?: RawCall; enabled?: boolean};

export type RawCall = {
  id: string;
  start_at: number;
  thread_id: string;
  owner_id: string;
  host_id: string;
  sessions: Record<string, RawCallSession>;
  screen_sharing_session_id: string;
  recording?: RawCallJob;
  live_captions?: RawCallJob;
  /** By user id. */
  dismissed_notification?: Record<string, boolean> | null;
};

export type RawCallSession = {
  session_id: string;
  user_id: string;
  unmuted: boolean;
  /** When the hand went up; 0 or missing while it is down. */
  raised_hand?: number;
};

/** A recording, or the making of live captions. */
export type RawCallJob = {
  type?: string;
  init_at: number;
  start_at: number;
  end_at: number;
  err?: string;
  error_at?: number;
};

export type CallReaction = {
  session_id: string;
  user_id?: string;
  emoji: {name: string; literal?: string; unified?: string; skin?: string};
  timestamp: number;
};

export type CallCaption = {channel_id: string; session_id: string; user_id: string; text: string};
