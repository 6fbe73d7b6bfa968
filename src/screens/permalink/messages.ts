import {defineMessages, type MessageDescriptor} from 'react-intl';

export const messages = defineMessages({
  cancel: {id: 'permalink.error.cancel', defaultMessage: 'Cancel'},
  notFoundText: {
    id: 'permalink.error.access.text',
    defaultMessage: 'Permalink belongs to a deleted message or to a channel to which you do not have access.',
  },
  notFoundTitle: {id: 'permalink.error.access.title', defaultMessage: 'Message Not Found'},
  okay: {id: 'permalink.error.okay', defaultMessage: 'Okay'},
});

type Prompt = Record<'title' | 'text' | 'button', MessageDescriptor>;

export const PROMPTS: Record<'private' | 'public', {channel: Prompt; channelAndTeam: Prompt}> = {
  private: {
    channel: defineMessages({
      title: {id: 'permalink.error.private_channel.title', defaultMessage: 'Join private channel'},
      text: {
        id: 'permalink.error.private_channel.text',
        defaultMessage:
          'The message you are trying to view is in a private channel you have not been invited to, but you have access as an admin. Do you still want to join **{channelName}**?',
      },
      button: {id: 'permalink.error.private_channel.button', defaultMessage: 'Join channel'},
    }),
    channelAndTeam: defineMessages({
      title: {id: 'permalink.error.private_channel_and_team.title', defaultMessage: 'Join private channel and team'},
      text: {
        id: 'permalink.error.private_channel_and_team.text',
        defaultMessage:
          'The message you are trying to view is in a private channel in a team you are not a member of. You have access as an admin. Do you want to join **{channelName}** and the **{teamName}** team to view it?',
      },
      button: {id: 'permalink.error.private_channel_and_team.button', defaultMessage: 'Join channel and team'},
    }),
  },
  public: {
    channel: defineMessages({
      title: {id: 'permalink.error.public_channel.title', defaultMessage: 'Join channel'},
      text: {
        id: 'permalink.error.public_channel.text',
        defaultMessage:
          'The message you are trying to view is in a channel you don’t belong to. Do you want to join **{channelName}** to view it?',
      },
      button: {id: 'permalink.error.public_channel.button', defaultMessage: 'Join channel'},
    }),
    channelAndTeam: defineMessages({
      title: {id: 'permalink.error.public_channel_and_team.title', defaultMessage: 'Join channel and team'},
      text: {
        id: 'permalink.error.public_channel_and_team.text',
        defaultMessage:
          'The message you are trying to view is in a channel you don’t belong and a team you are not a member of. Do you want to join **{channelName}** and the **{teamName}** team to view it?',
      },
      button: {id: 'permalink.error.public_channel_and_team.button', defaultMessage: 'Join channel and team'},
    }),
  },
};
