import type {ChannelModel} from '@/database/models/channel';
import type {FileModel} from '@/database/models/file';
import type {TeamModel} from '@/database/models/team';
import type {UserModel} from '@/database/models/user';
import type {RawChannel} from '@/types/channel';
import type {FileInfo} from '@/types/file';
import type {RawTeam} from '@/types/team';
import type {RawUser} from '@/types/user';

import {ensureNumber} from './type_tests';

// Channels, users, teams and files travel as stored rows and as a server's records. These readers give
// both one set of names. Each answer is a copy, which does not follow its row: read it where it is used.

export type AnyChannel = ChannelModel | RawChannel;
export type AnyUser = UserModel | RawUser;
export type AnyTeam = TeamModel | Pick<RawTeam, 'id' | 'name' | 'display_name' | 'last_team_icon_update'>;
export type AnyFile = FileModel | FileInfo;

export function channelFields(channel: AnyChannel) {
  const isStored = 'displayName' in channel;
  return {
    id: channel.id,
    name: channel.name,
    type: channel.type,
    shared: Boolean(channel.shared),
    displayName: isStored ? channel.displayName : channel.display_name,
    teamId: isStored ? channel.teamId : channel.team_id,
    createAt: isStored ? channel.createAt : channel.create_at,
    deleteAt: isStored ? channel.deleteAt : channel.delete_at,
    isGroupConstrained: isStored ? channel.isGroupConstrained : Boolean(channel.group_constrained),
  };
}

export function userFields(user: AnyUser) {
  const isStored = 'lastName' in user;
  return {
    id: user.id,
    username: user.username,
    nickname: user.nickname,
    email: user.email,
    position: user.position ?? '',
    roles: user.roles,
    firstName: isStored ? user.firstName : user.first_name,
    lastName: isStored ? user.lastName : user.last_name,
    deleteAt: isStored ? user.deleteAt : user.delete_at,
    isBot: isStored ? user.isBot : Boolean(user.is_bot),
    remoteId: (isStored ? user.remoteId : user.remote_id) ?? '',
    lastPictureUpdate: (isStored ? user.lastPictureUpdate : user.last_picture_update) ?? 0,
    botLastIconUpdate: ensureNumber(isStored ? user.props?.bot_last_icon_update : user.bot_last_icon_update),
  };
}

export function teamFields(team: AnyTeam) {
  const isStored = 'displayName' in team;
  return {
    id: team.id,
    name: team.name,
    displayName: isStored ? team.displayName : team.display_name,
    lastTeamIconUpdatedAt: isStored ? team.lastTeamIconUpdatedAt : (team.last_team_icon_update ?? 0),
  };
}

export function fileFields(file: AnyFile) {
  return {
    id: file.id ?? '',
    name: file.name,
    extension: file.extension,
    size: file.size,
    width: file.width ?? 0,
    height: file.height ?? 0,
    localPath: file.localPath ?? '',
    mimeType: 'mimeType' in file ? file.mimeType : file.mime_type,
  };
}
