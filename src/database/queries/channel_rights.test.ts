/*
 * Checks the rules that turn facts about a channel and a user into rights, with plain objects and
 * no database. A case names only what differs from an ordinary member in an open channel;
 * `rightsOf` fills in the rest and returns the names of the rights that hold.
 */
import {deriveChannelRights, type RightsFacts} from './channel_rights';

type Grant = keyof RightsFacts['granted'];
type Case = Partial<RightsFacts['channel'] & RightsFacts['user'] & RightsFacts['calls']> & {
  version?: string;
  grants?: Grant[];
};

/**
 * The overrides are spread into the channel, the user and the calls policy alike. This works
 * because no field name occurs in two of them; a new field with a shared name would change both.
 */
function rightsOf({version = '11.0.0', grants = [], ...given}: Case) {
  const has = (grant: Grant) => grants.includes(grant);
  const rights = deriveChannelRights({
    channel: {name: 'design', type: 'O', deleteAt: 0, ...given},
    user: {roles: 'system_user', isGuest: false, ...given},
    calls: {pluginEnabled: false, AllowEnableCalls: true, DefaultEnabled: true, ...given},
    version,
    isSharingEnabled: false,
    granted: {
      channelAdmin: has('channelAdmin'),
      convert: has('convert'),
      delete: has('delete'),
      manageAutotranslations: false,
      manageSettings: false,
      manageTeam: has('manageTeam'),
      share: has('share'),
      teamAdmin: has('teamAdmin'),
    },
  });
  // The names come in the order in which `deriveChannelRights` lists them, and the expected lists
  // have to follow it.
  return Object.entries(rights).flatMap(([name, isGiven]) => (isGiven ? name : []));
}

/**
 * Sharing is switched off in `rightsOf`, so the `share` grant adds no right in any of the cases.
 */
const MUCH: Grant[] = ['convert', 'delete', 'manageTeam', 'share'];

test.each<[Case, string[]]>([
  [{}, []],
  [{grants: MUCH}, ['canConvert', 'canArchive']],
  [{grants: MUCH, type: 'P'}, ['canArchive']],
  [{grants: MUCH, type: 'P', deleteAt: 5}, ['canUnarchive']],
  [{grants: ['delete'], type: 'P', deleteAt: 5}, []],
  [{grants: MUCH, name: 'town-square'}, []],
  [{grants: MUCH, name: 'town-square', isGuest: true}, ['canArchive']],
  [{grants: MUCH, type: 'D'}, []],
  [{type: 'G'}, ['canConvertGM']],
  [{type: 'G', isGuest: true}, []],
  [{type: 'G', version: '9.0.5'}, []],
])('in a channel with %j the user has the rights %j', (situation, rights) => {
  expect(rightsOf(situation)).toEqual(rights);
});

// Cases without a version run as 11.0.0 and meet the newer rules for calls; those with 7.5.0 meet
// the older ones.
test.each<[Case, boolean]>([
  [{}, false],
  [{type: 'D'}, true],
  [{grants: ['teamAdmin']}, true],
  [{grants: ['channelAdmin'], DefaultEnabled: false}, false],
  [{roles: 'system_admin', DefaultEnabled: false}, true],
  [{roles: 'system_admin', AllowEnableCalls: false}, false],
  [{roles: 'system_admin', pluginEnabled: false}, false],
  [{version: '7.5.0', roles: 'system_admin', AllowEnableCalls: false}, true],
  [{version: '7.5.0', grants: ['channelAdmin'], DefaultEnabled: false}, true],
  [{version: '7.5.0', grants: ['teamAdmin']}, false],
])('%j may switch calls: %s', (situation, may) => {
  // The plugin is on unless the case itself says otherwise, as the situation is spread last.
  expect(rightsOf({pluginEnabled: true, ...situation}).includes('canEnableDisableCalls')).toBe(may);
});
