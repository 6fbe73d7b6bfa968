import {mix} from '@/utils/mix';

import {AgentsHandler} from './agent';
import {BoardsHandler} from './board';
import {BookmarkHandler} from './bookmark';
import {CategoryHandler} from './category';
import {ChannelHandler} from './channel';
import {CustomEmojiHandler} from './custom_emoji';
import {CustomProfileHandler} from './custom_profile';
import {FileHandler} from './file';
import {GroupHandler} from './group';
import {PostHandler} from './post';
import {PropertiesHandler} from './property';
import {ReactionHandler} from './reaction';
import {RoleHandler} from './role';
import {ScheduledPostHandler} from './scheduled_post';
import {ServerDataOperatorBase} from './server_base';
import {TactoraHandler} from './tactora';
import {TeamHandler} from './team';
import {ThreadHandler} from './thread';
import {UserHandler} from './user';

/** Stores what a server sends in its database, with one handler for each kind of record. */
export class ServerDataOperator extends mix(ServerDataOperatorBase, [
  AgentsHandler,
  BoardsHandler,
  BookmarkHandler,
  CategoryHandler,
  ChannelHandler,
  CustomEmojiHandler,
  CustomProfileHandler,
  FileHandler,
  GroupHandler,
  PostHandler,
  PropertiesHandler,
  ReactionHandler,
  RoleHandler,
  ScheduledPostHandler,
  TactoraHandler,
  TeamHandler,
  ThreadHandler,
  UserHandler,
]) {}
