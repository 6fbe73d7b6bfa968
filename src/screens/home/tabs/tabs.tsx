import type {ComponentType} from 'react';
import {defineMessages, type MessageDescriptor} from 'react-intl';

import {type HomeTab, Screens} from '@/constants/screens';

import {Home} from './home_icon';
import {Account, TabGlyph, type TabIconProps} from './icons';

type Tab = {name: HomeTab; label: MessageDescriptor; Icon: ComponentType<TabIconProps>};

const labels = defineMessages({
  home: {id: 'tab_bar.home', defaultMessage: 'Home'},
  search: {id: 'screen.search.title', defaultMessage: 'Search'},
  mentions: {id: 'screen.mentions.title', defaultMessage: 'Recent Mentions'},
  saved: {id: 'screen.saved_messages.title', defaultMessage: 'Saved Messages'},
  account: {id: 'tab_bar.account', defaultMessage: 'Account'},
});

/** From left to right. */
export const HOME_TABS: readonly Tab[] = [
  {name: Screens.CHANNEL_LIST, label: labels.home, Icon: Home},
  {name: Screens.SEARCH, label: labels.search, Icon: (props) => <TabGlyph {...props} name='magnify' />},
  {name: Screens.MENTIONS, label: labels.mentions, Icon: (props) => <TabGlyph {...props} name='at' />},
  {name: Screens.SAVED_MESSAGES, label: labels.saved, Icon: (props) => <TabGlyph {...props} name='bookmark-outline' />},
  {name: Screens.ACCOUNT, label: labels.account, Icon: Account},
];
