/*
 * Answers a request to give feedback with a direct message from a bot, which asks the user an open
 * question.
 */
import {route} from '../http/router';
import {openDirectChannel} from '../state/channel';
import {createPost} from '../state/post';
import {createUser, findUserByName} from '../state/user';

const BOT = {username: 'feedbackbot', first_name: 'Feedbackbot', is_bot: true};

export const npsRoutes = [
  route('POST /api/v1/give_feedback', ({state, me}) => {
    // The bot is created on first use and found by its name afterwards, so later requests do not
    // add another.
    const bot = findUserByName(state, BOT.username) ?? createUser(state, BOT);
    const channel = openDirectChannel(state, bot, me);
    return createPost(state, {channel_id: channel.id, user_id: bot.id, message: 'How can we make your day easier?'});
  }),
];
