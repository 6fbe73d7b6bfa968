export type RawTeam = {
  id: string;
  name: string;
  display_name: string;
  description: string;
  /** Open, or by invitation. */
  type: 'O' | 'I';
  create_at: number;
  update_at: number;
  delete_at: number;
  allow_open_invite: boolean;
  allowed_domains: string;
  invite_id: string;
  group_constrained?: boolean | null;
  last_team_icon_update?: number;
};

export type RawTeamMembership = {
  team_id: string;
  user_id: string;
  roles: string;
  delete_at: number;
  scheme_user?: boolean;
  scheme_admin?: boolean;
  scheme_guest?: boolean;
};

/** What became of one person when several were added or invited at once. */
export type TeamMemberOutcome = {user_id: string; member?: RawTeamMembership | null; error?: OutcomeError | null};
export type TeamInviteOutcome = {email: string; error?: OutcomeError | null};

type OutcomeError = {id: string; server_error_id?: string; message: string};
