/*
 * Joins the route lists of the REST modules into one table, ROUTES, which routes.test.ts also
 * walks. `under` puts the prefix of the API or of a plugin before the paths of a list, while the
 * sign-on pages and the web routes go in as they are. A list has no effect until it is imported
 * and spread here, and from then on the tests that walk the table cover it too.
 */
import {General} from '@/constants/general';
import {
  AGENTS_PLUGIN_ID,
  APPS_PLUGIN_ID,
  CALLS_PLUGIN_ID,
  TACTORAS_PLUGIN_ID,
  VESK_PLUGIN_ID,
} from '@/constants/plugins';

import {type Route, under} from '../http/router';
import {agentPluginRoutes, agentRoutes} from './agent';
import {appRoutes} from './app';
import {bookmarkRoutes} from './bookmark';
import {burnOnReadRoutes} from './burn_on_read';
import {callRoutes} from './call';
import {categoryRoutes} from './category';
import {channelRoutes} from './channel';
import {channelListRoutes} from './channel_list';
import {channelMemberRoutes} from './channel_member';
import {commandRoutes} from './command';
import {emojiRoutes} from './custom_emoji';
import {dialogRoutes} from './dialog';
import {fileRoutes} from './file';
import {generalRoutes} from './general';
import {groupRoutes} from './group';
import {integrationRoutes} from './integration';
import {npsRoutes} from './nps';
import {postRoutes} from './post';
import {postListRoutes} from './post_list';
import {preferenceRoutes} from './preference';
import {profileRoutes} from './profile';
import {propertyRoutes} from './property';
import {reactionRoutes} from './reaction';
import {scheduledPostRoutes} from './scheduled_post';
import {searchRoutes} from './search';
import {sessionRoutes} from './session';
import {sharedChannelRoutes} from './shared_channel';
import {singleSignOnPages, singleSignOnRoutes} from './single_sign_on';
import {statusRoutes} from './status';
import {tactoraRoutes} from './tactora';
import {teamRoutes} from './team';
import {teamMemberRoutes} from './team_member';
import {threadRoutes} from './thread';
import {userRoutes} from './user';
import {veskRoutes} from './vesk';
import {webRoutes} from './web';

/**
 * The modules write their paths without the prefix: 'GET /posts/:postId/thread' from
 * postListRoutes is reached under /api/v4/posts/:postId/thread. Moving a list from one group to
 * another therefore changes the address of each route in it. The two lists at the end have no
 * prefix, for pages that are asked for outside the API, as session.test.ts does with
 * /login/sso/complete. The table keeps the order of the lists and of the routes within them.
 */
export const ROUTES: Route[] = [
  ...under('/api/v4', [
    ...agentRoutes,
    ...bookmarkRoutes,
    ...burnOnReadRoutes,
    ...categoryRoutes,
    ...channelListRoutes,
    ...channelMemberRoutes,
    ...channelRoutes,
    ...commandRoutes,
    ...dialogRoutes,
    ...emojiRoutes,
    ...fileRoutes,
    ...generalRoutes,
    ...groupRoutes,
    ...integrationRoutes,
    ...postListRoutes,
    ...postRoutes,
    ...preferenceRoutes,
    ...profileRoutes,
    ...propertyRoutes,
    ...reactionRoutes,
    ...scheduledPostRoutes,
    ...searchRoutes,
    ...sessionRoutes,
    ...sharedChannelRoutes,
    ...singleSignOnRoutes,
    ...statusRoutes,
    ...teamMemberRoutes,
    ...teamRoutes,
    ...threadRoutes,
    ...userRoutes,
  ]),
  ...under(`/plugins/${CALLS_PLUGIN_ID}`, callRoutes),
  ...under(`/plugins/${AGENTS_PLUGIN_ID}`, agentPluginRoutes),
  ...under(`/plugins/${APPS_PLUGIN_ID}`, appRoutes),
  ...under(`/plugins/${TACTORAS_PLUGIN_ID}/api/v0`, tactoraRoutes),
  ...under(`/plugins/${General.NPS_PLUGIN_ID}`, npsRoutes),
  ...under(`/plugins/${VESK_PLUGIN_ID}`, veskRoutes),
  ...singleSignOnPages,
  ...webRoutes,
];
