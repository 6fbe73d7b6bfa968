// Changes to a channel for all of its members.
import {createChangeable} from '@/actions/changeable';
import {type ActionResult, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {deletePostsForChannel, removeCurrentUserFromChannel, setChannelDeleteAt} from '@/actions/local/channel_change';
import {newMembership, prepareNewChannel} from '@/actions/local/channel_store';
import {removeChannelFromManagedCategoryIfNeeded} from '@/actions/local/managed_category';
import {General} from '@/constants/general';
import {getChannelById, getChannelInfo} from '@/database/queries/channel';
import {canViewArchivedChannels} from '@/database/queries/config';
import {getCommonSystemValues} from '@/database/queries/system';
import {orSynchronise} from '@/managers/websocket/resync';
import type {RawChannel} from '@/types/channel';
import {generateChannelNameFromDisplayName, isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {withMark} from '@/utils/promises';

import {fetchChannelStats} from './channel';
import {fetchRoles} from './role';

type Changed = Promise<ActionResult<{channel: RawChannel}>>;

type ChannelTexts = {displayName: string; purpose: string; header: string};

/**
 * The texts that are being saved, by channel id. A form that opens before the answer starts from what was saved last.
 */
export const channelTexts = createChangeable<Partial<ChannelTexts>>();

/** Creates the channel in the current team. */
export function createChannel(
  serverUrl: string,
  displayName: string,
  purpose: string,
  header: string,
  type: typeof General.OPEN_CHANNEL | typeof General.PRIVATE_CHANNEL,
): Changed {
  return whileCreating(serverUrl, () =>
    remoteAction(
      'createChannel',
      serverUrl,
      async ({client, database, operator}) => {
        const {currentUserId, currentTeamId} = await getCommonSystemValues(database);
        const channel = await client.createChannel({
          creator_id: currentUserId,
          team_id: currentTeamId,
          display_name: displayName,
          name: generateChannelNameFromDisplayName(displayName),
          header,
          purpose,
          type,
        });
        // The channel is there even if this fails. Then a synchronisation brings what its creator may do in it.
        const member = await orSynchronise(serverUrl, () => client.getChannelMember(channel.id, currentUserId)).catch(
          () => newMembership(channel, currentUserId),
        );
        const changes = await prepareNewChannel(serverUrl, operator, channel, [member]);
        await storeChanges(operator, changes, 'createChannel');
        // This may be the first channel that the user is an admin of.
        startDetached(fetchRoles(serverUrl, [], [member]), 'Fetching the roles');
        startDetached(fetchChannelStats(serverUrl, channel.id), 'Fetching the counts of a channel');
        return {channel};
      },
      {hasNoEcho: true},
    ),
  );
}

/** Sends only the texts that were edited, because others may have changed the rest meanwhile. */
export function saveChannelTexts(serverUrl: string, channelId: string, edits: Partial<ChannelTexts>) {
  const unsent = {...channelTexts.latest(serverUrl, channelId, {}), ...edits};
  const {displayName, purpose, header} = unsent;
  const patch = {display_name: displayName?.trim(), purpose, header};
  return channelTexts.change(serverUrl, channelId, unsent, () => patchChannel(serverUrl, channelId, patch));
}

export function patchChannel(serverUrl: string, channelId: string, patch: Partial<RawChannel>): Changed {
  return remoteAction('patchChannel', serverUrl, async ({client, database, operator}) => {
    const channel = await client.patchChannel(channelId, patch);
    const [stored, info] = await Promise.all([
      getChannelById(database, channelId),
      getChannelInfo(database, channelId),
    ]);
    if (stored && stored.updateAt > channel.update_at) {
      // An event has told already of what somebody else has changed since.
      return {channel};
    }
    const changes = [
      info?.prepareUpdate((row) => {
        row.purpose = channel.purpose;
        row.header = channel.header;
      }),
      stored?.prepareUpdate((row) => {
        row.displayName = isDMorGM(channel) ? row.displayName : channel.display_name;
        row.type = channel.type;
        row.autotranslation = channel.autotranslation ?? row.autotranslation;
      }),
    ];
    await storeChanges(operator, changes, 'patchChannel');
    return {channel};
  });
}

export const channelAutotranslations = createChangeable<boolean>();

/**
 * Turns the channel's translation on or off. Off, it drops the stored posts, so that they are fetched again
 * untranslated.
 */
export function setChannelAutotranslation(serverUrl: string, channelId: string, enabled: boolean) {
  return channelAutotranslations.change(serverUrl, channelId, enabled, () =>
    remoteAction('setChannelAutotranslation', serverUrl, async ({client, database, operator}) => {
      const stored = await getChannelById(database, channelId);
      // Noted before asking: the server's event about the change may be stored before its answer.
      const wasOn = stored?.autotranslation;
      const channel = await client.setChannelAutotranslation(channelId, enabled);
      const change = stored?.prepareUpdate((row) => {
        row.autotranslation = Boolean(channel.autotranslation);
      });
      await storeChanges(operator, [change], 'setChannelAutotranslation');
      if (wasOn && !channel.autotranslation) {
        orThrow(await deletePostsForChannel(serverUrl, channelId, {prepareRecordsOnly: false}));
      }
      return {};
    }),
  );
}

/** Where users may not view archived channels, the channel is also deleted from this device. */
export function archiveChannel(serverUrl: string, channelId: string): Promise<ActionResult> {
  return whileArchiving(serverUrl, channelId, () =>
    remoteAction(
      'archiveChannel',
      serverUrl,
      async ({client, database}) => {
        await client.deleteChannel(channelId);
        const channel = await getChannelById(database, channelId);
        if (channel?.teamId) {
          await removeChannelFromManagedCategoryIfNeeded(serverUrl, channel.teamId, channelId);
        }
        await ((await canViewArchivedChannels(database))
          ? setChannelDeleteAt(serverUrl, channelId, Date.now())
          : removeCurrentUserFromChannel(serverUrl, channelId, {prepareRecordsOnly: false}));
        return {};
      },
      {hasNoEcho: true},
    ),
  );
}

export function unarchiveChannel(serverUrl: string, channelId: string): Promise<ActionResult> {
  return whileArchiving(serverUrl, channelId, () =>
    remoteAction(
      'unarchiveChannel',
      serverUrl,
      async ({client}) => {
        await client.unarchiveChannel(channelId);
        await setChannelDeleteAt(serverUrl, channelId, 0);
        return {};
      },
      {hasNoEcho: true},
    ),
  );
}

export function convertChannelToPrivate(serverUrl: string, channelId: string): Promise<ActionResult> {
  return whileConverting(serverUrl, channelId, () =>
    remoteAction(
      'convertChannelToPrivate',
      serverUrl,
      async ({client, database, operator}) => {
        await client.convertChannelToPrivate(channelId);
        const change = (await getChannelById(database, channelId))?.prepareUpdate((row) => {
          row.type = General.PRIVATE_CHANNEL;
        });
        await storeChanges(operator, [change], 'convertChannelToPrivate');
        return {};
      },
      {hasNoEcho: true},
    ),
  );
}

// During the work that is given to these functions, the websocket handlers skip the server's event about the change.

export function whileConverting<T>(serverUrl: string, channelId: string, work: () => Promise<T>): Promise<T> {
  return withMark(
    () => EphemeralStore.addConvertingChannel(serverUrl, channelId),
    () => EphemeralStore.removeConvertingChannel(serverUrl, channelId),
    work,
  );
}

function whileArchiving<T>(serverUrl: string, channelId: string, work: () => Promise<T>): Promise<T> {
  return withMark(
    () => EphemeralStore.addArchivingChannel(serverUrl, channelId),
    () => EphemeralStore.removeArchivingChannel(serverUrl, channelId),
    work,
  );
}

function whileCreating<T>(serverUrl: string, work: () => Promise<T>): Promise<T> {
  const creating = EphemeralStore.creatingChannel.of(serverUrl);
  return withMark(
    () => creating.set(true),
    () => creating.set(false),
    work,
  );
}
