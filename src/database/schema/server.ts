import {AiBotModel} from '@/database/models/ai_bot';
import {AiThreadModel} from '@/database/models/ai_thread';
import {BoardViewModel} from '@/database/models/board_view';
import {CategoryModel} from '@/database/models/category';
import {CategoryChannelModel} from '@/database/models/category_channel';
import {ChannelModel} from '@/database/models/channel';
import {ChannelBookmarkModel} from '@/database/models/channel_bookmark';
import {ChannelInfoModel} from '@/database/models/channel_info';
import {ChannelMembershipModel} from '@/database/models/channel_membership';
import {ConfigModel} from '@/database/models/config';
import {CustomEmojiModel} from '@/database/models/custom_emoji';
import {CustomProfileAttributeModel} from '@/database/models/custom_profile_attribute';
import {CustomProfileFieldModel} from '@/database/models/custom_profile_field';
import {DraftModel} from '@/database/models/draft';
import {FileModel} from '@/database/models/file';
import {GroupModel} from '@/database/models/group';
import {GroupChannelModel} from '@/database/models/group_channel';
import {GroupMembershipModel} from '@/database/models/group_membership';
import {GroupTeamModel} from '@/database/models/group_team';
import {MyChannelModel} from '@/database/models/my_channel';
import {MyChannelSettingsModel} from '@/database/models/my_channel_settings';
import {MyTeamModel} from '@/database/models/my_team';
import {PostModel} from '@/database/models/post';
import {PostsInChannelModel} from '@/database/models/posts_in_channel';
import {PostsInThreadModel} from '@/database/models/posts_in_thread';
import {PreferenceModel} from '@/database/models/preference';
import {PropertyFieldModel} from '@/database/models/property_field';
import {PropertyValueModel} from '@/database/models/property_value';
import {ReactionModel} from '@/database/models/reaction';
import {RoleModel} from '@/database/models/role';
import {ScheduledPostModel} from '@/database/models/scheduled_post';
import {SystemModel} from '@/database/models/system';
import {TactoraChecklistModel} from '@/database/models/tactora_checklist';
import {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import {TactoraRunModel} from '@/database/models/tactora_run';
import {TactoraRunPropertyFieldModel} from '@/database/models/tactora_run_property_field';
import {TactoraRunPropertyValueModel} from '@/database/models/tactora_run_property_value';
import {TeamModel} from '@/database/models/team';
import {TeamChannelHistoryModel} from '@/database/models/team_channel_history';
import {TeamMembershipModel} from '@/database/models/team_membership';
import {TeamSearchHistoryModel} from '@/database/models/team_search_history';
import {TeamThreadsSyncModel} from '@/database/models/team_threads_sync';
import {ThreadModel} from '@/database/models/thread';
import {ThreadInTeamModel} from '@/database/models/thread_in_team';
import {ThreadParticipantModel} from '@/database/models/thread_participant';
import {UserModel} from '@/database/models/user';

const serverModels = [
  AiBotModel,
  AiThreadModel,
  BoardViewModel,
  CategoryModel,
  CategoryChannelModel,
  ChannelModel,
  ChannelBookmarkModel,
  ChannelInfoModel,
  ChannelMembershipModel,
  ConfigModel,
  CustomEmojiModel,
  CustomProfileAttributeModel,
  CustomProfileFieldModel,
  DraftModel,
  FileModel,
  GroupModel,
  GroupChannelModel,
  GroupMembershipModel,
  GroupTeamModel,
  MyChannelModel,
  MyChannelSettingsModel,
  MyTeamModel,
  PostModel,
  PostsInChannelModel,
  PostsInThreadModel,
  PreferenceModel,
  PropertyFieldModel,
  PropertyValueModel,
  ReactionModel,
  RoleModel,
  ScheduledPostModel,
  SystemModel,
  TactoraChecklistModel,
  TactoraChecklistItemModel,
  TactoraRunModel,
  TactoraRunPropertyFieldModel,
  TactoraRunPropertyValueModel,
  TeamModel,
  TeamChannelHistoryModel,
  TeamMembershipModel,
  TeamSearchHistoryModel,
  TeamThreadsSyncModel,
  ThreadModel,
  ThreadInTeamModel,
  ThreadParticipantModel,
  UserModel,
];

/** A change to any table needs a new version, and a migration to it. */
export const serverSchema = {version: 20, models: serverModels};
