export const Team = {
  ALL_TEAMS_ID: '',
} as const;
