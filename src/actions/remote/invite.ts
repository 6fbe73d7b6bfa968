import {defineMessages, type IntlShape} from 'react-intl';

import type {ActionResult} from '@/actions/frame';
import {ServerErrors} from '@/constants/server_errors';
import type {TeamInviteOutcome} from '@/types/team';
import type {RawUser} from '@/types/user';
import {getErrorMessage} from '@/utils/errors';
import {isGuest} from '@/utils/user';

import {addMembersToChannel} from './channel_member';
import {addUsersToTeam, getTeamMembersByIds, sendEmailInvitesToTeam, sendGuestEmailInvitesToTeam} from './team_member';

/** Somebody with an account, or an e-mail address. */
export type Invitee = RawUser | string;

export type InviteOutcome = {invitee: Invitee; isSent: boolean; reason: string};

export type GuestOptions = {
  selectedChannels: string[];
  includeCustomMessage: boolean;
  customMessage: string;
  guestMagicLink: boolean;
};

type Team = {id: string; displayName: string};

const reasons = defineMessages({
  isGuest: {id: 'invite.members.user_is_guest', defaultMessage: 'Contact your admin to make this guest a full member'},
  isMember: {id: 'invite.members.already_member', defaultMessage: 'This person is already a team member'},
  isNoGuest: {
    id: 'invite.members.user_is_not_guest',
    defaultMessage: 'This person is already a member of the workspace. Invite them as a member instead of a guest.',
  },
  mailSent: {id: 'invite.summary.email_invite', defaultMessage: 'An invitation email has been sent'},
  mailFailed: {id: 'invite.summary.email_invite_failed', defaultMessage: 'Failed to send email invitation'},
  noMailServer: {id: 'invite.summary.smtp_failure', defaultMessage: 'SMTP is not configured in System Console'},
});

/** Fails as a whole when one of its requests does. What was done until then stays done. */
export async function sendMembersInvites(
  serverUrl: string,
  team: Team,
  invitees: Invitee[],
  isAdmin: boolean,
  intl: IntlShape,
): Promise<ActionResult<{outcomes: InviteOutcome[]}>> {
  const {users, emails} = split(invitees);
  const added = users.length > 0 ? await addMembers(serverUrl, team, users, intl) : {outcomes: []};
  if ('error' in added || emails.length === 0) {
    return added;
  }
  const mailed = await sendEmailInvitesToTeam(serverUrl, team.id, emails);
  if ('error' in mailed) {
    return mailed;
  }
  const ofEmails = emails.map((email) => {
    const error = entryFor(email, mailed.members)?.error;
    if (isAdmin && (error?.server_error_id ?? error?.id) === ServerErrors.SEND_EMAIL_WITH_DEFAULTS_ERROR) {
      return notSent(email, intl.formatMessage(reasons.noMailServer));
    }
    return mailOutcome(email, error, intl);
  });
  return {outcomes: [...added.outcomes, ...ofEmails]};
}

/** When a request fails, its error becomes the outcome of the people whom it was about. */
export async function sendGuestInvites(
  serverUrl: string,
  teamId: string,
  invitees: Invitee[],
  options: GuestOptions,
  intl: IntlShape,
): Promise<{outcomes: InviteOutcome[]}> {
  const {users, emails} = split(invitees);
  const outcomes: InviteOutcome[] = [];
  for (const user of users) {
    outcomes.push(await addGuest(serverUrl, teamId, user, options.selectedChannels, intl));
  }
  if (emails.length > 0) {
    outcomes.push(...(await sendGuestInviteForMails(serverUrl, teamId, emails, options, intl)));
  }
  return {outcomes};
}

export function inviteeKey(invitee: Invitee): string {
  return typeof invitee === 'string' ? invitee.toLowerCase() : invitee.id;
}

async function addMembers(
  serverUrl: string,
  team: Team,
  users: RawUser[],
  intl: IntlShape,
): Promise<ActionResult<{outcomes: InviteOutcome[]}>> {
  const present = await getTeamMembersByIds(serverUrl, team.id, users.map(inviteeKey));
  if ('error' in present) {
    return present;
  }
  const isMember = (user: RawUser) => present.members.some(({user_id}) => user_id === user.id);
  const newcomers = users.filter((user) => !isGuest(user.roles) && !isMember(user));
  const added =
    newcomers.length > 0 ? await addUsersToTeam(serverUrl, team.id, newcomers.map(inviteeKey)) : {members: []};
  if ('error' in added) {
    return added;
  }
  const outcomes = users.map((user) => {
    if (!newcomers.includes(user)) {
      return notSent(user, intl.formatMessage(isGuest(user.roles) ? reasons.isGuest : reasons.isMember));
    }
    const error = added.members.find(({user_id}) => user_id === user.id)?.error;
    return error
      ? notSent(user, getErrorMessage(error, intl))
      : sent(
          user,
          intl.formatMessage(
            {id: 'invite.summary.member_invite', defaultMessage: 'Invited as a member of {teamDisplayName}'},
            {teamDisplayName: team.displayName},
          ),
        );
  });
  return {outcomes};
}

async function addGuest(serverUrl: string, teamId: string, user: RawUser, channelIds: string[], intl: IntlShape) {
  if (!isGuest(user.roles)) {
    return notSent(user, intl.formatMessage(reasons.isNoGuest));
  }
  const added = await addUsersToTeam(serverUrl, teamId, [user.id]);
  const entry = 'error' in added ? added : added.members[0];
  if (!entry || entry.error) {
    return notSent(user, getErrorMessage(entry?.error, intl));
  }
  let channelsFailed = 0;
  for (const channelId of channelIds) {
    if ('error' in (await addMembersToChannel(serverUrl, channelId, [user.id]))) {
      channelsFailed++;
    }
  }
  return channelsFailed > 0
    ? notSent(
        user,
        intl.formatMessage(
          {
            id: 'invite.summary.guest_invite_failed',
            defaultMessage: 'Unable to add user to {channelsFailed, plural, one {# channel} other {# channels}}',
          },
          {channelsFailed},
        ),
      )
    : sent(
        user,
        intl.formatMessage(
          {
            id: 'invite.summary.guest_invite',
            defaultMessage:
              'This guest has been added to the team and {count, plural, one {# channel} other {# channels}}.',
          },
          {count: channelIds.length},
        ),
      );
}

async function sendGuestInviteForMails(
  serverUrl: string,
  teamId: string,
  emails: string[],
  options: GuestOptions,
  intl: IntlShape,
) {
  const {selectedChannels, guestMagicLink} = options;
  const message = options.includeCustomMessage ? options.customMessage : '';
  const mailed = await sendGuestEmailInvitesToTeam(
    serverUrl,
    teamId,
    emails,
    selectedChannels,
    message,
    guestMagicLink,
  );
  return emails.map((email) => {
    const entry = 'error' in mailed ? mailed : entryFor(email, mailed.members);
    return entry ? mailOutcome(email, entry.error, intl) : notSent(email, intl.formatMessage(reasons.mailFailed));
  });
}

function split(invitees: Invitee[]) {
  return {
    users: invitees.filter((invitee) => typeof invitee !== 'string'),
    emails: invitees.filter((invitee) => typeof invitee === 'string'),
  };
}

/** The server answers with addresses in lower case. */
function entryFor(email: string, entries: TeamInviteOutcome[]) {
  return entries.find((entry) => inviteeKey(entry.email) === inviteeKey(email));
}

function mailOutcome(email: string, error: unknown, intl: IntlShape) {
  return error ? notSent(email, getErrorMessage(error, intl)) : sent(email, intl.formatMessage(reasons.mailSent));
}

function sent(invitee: Invitee, reason: string): InviteOutcome {
  return {invitee, isSent: true, reason};
}

function notSent(invitee: Invitee, reason: string): InviteOutcome {
  return {invitee, isSent: false, reason};
}
