import {defineMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {offerToCopy} from '@/components/bottom_sheet/copy_sheet';
import {CustomStatusExpiry} from '@/components/dates/custom_status_expiry';
import {FormattedDate} from '@/components/dates/formatted_date';
import {EmojiWrapper} from '@/components/emoji';
import {FormattedText} from '@/components/formatted_text';
import {Markdown} from '@/components/markdown';
import {copyOfferOfLink} from '@/components/markdown/inline/link';
import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {useCreatorName} from '@/components/user/use_creator_name';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannelInfo} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeDmUser} from '@/database/queries/direct_partner';
import {useServer} from '@/database/server_context';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

import {Copyable} from './copyable';

type Props = {channel: ChannelModel};

const copyHeader = defineMessage({id: 'mobile.markdown.copy_header', defaultMessage: 'Copy header text'});

/** The details under the tiles. */
export function Extra({channel}: Props) {
  const isDirect = channel.type === General.DM_CHANNEL;
  return (
    <>
      {isDirect && <CustomStatus channel={channel} />}
      <HeaderText channel={channel} />
      {!isDirect && channel.createAt > 0 && <Creation channel={channel} />}
    </>
  );
}

function CustomStatus({channel: {id}}: Props) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const user = useObserved(() => observeDmUser(database, id), [database, id]);
  const isEnabled = useObserved(() => observeConfigBooleanValue(database, 'EnableCustomUserStatuses'), [database]);
  const status = useActiveCustomStatus(user);
  if (!isEnabled || !status) {
    return null;
  }
  return (
    <View style={styles.section} testID='channel_info.extra.custom_status'>
      <FormattedText id='channel_info.custom_status' defaultMessage='Custom status:' style={styles.note} />
      <View style={styles.status}>
        {status.emoji ? <EmojiWrapper emojiName={status.emoji} size={24} /> : null}
        {status.text ? <Text style={[styles.text, styles.statusText]}>{status.text}</Text> : null}
        {status.duration && status.expires_at ? (
          <CustomStatusExpiry
            time={status.expires_at}
            showPrefix
            showToday
            showTimeCompulsory={false}
            style={styles.note}
          />
        ) : null}
      </View>
    </View>
  );
}

function HeaderText({channel: {id}}: Props) {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const header = useObserved(() => observeChannelInfo(database, id), [database, id])?.header;
  if (!header) {
    return null;
  }
  const offer = {label: copyHeader, text: header, barType: SNACK_BAR_TYPE.TEXT_COPIED};
  const offerWithLink = (url: string) =>
    offerToCopy(offer, {...copyOfferOfLink(url), icon: 'link-variant', barType: SNACK_BAR_TYPE.LINK_COPIED});
  return (
    <View style={styles.section}>
      <FormattedText id='channel_info.header' defaultMessage='Header:' style={styles.note} />
      <Copyable offer={offer} testID='channel_info.extra.header'>
        <Markdown
          value={header}
          channelId={id}
          location={Screens.CHANNEL_INFO}
          baseTextStyle={styles.text}
          onLinkLongPress={offerWithLink}
          disableBlockQuote
          disableCodeBlock
          disableGallery
          disableHeading
          disableTables
        />
      </Copyable>
    </View>
  );
}

function Creation({channel}: Props) {
  const {timeZone} = useIntl();
  const styles = getStyles(useTheme());
  const user = useCreatorName(channel);
  const line = {
    values: {user, date: <FormattedDate value={channel.createAt} timezone={timeZone} />},
    style: styles.note,
    testID: 'channel_info.extra.created',
  };
  return user ? (
    <FormattedText id='channel_intro.createdBy' defaultMessage='Created by {user} on {date}' {...line} />
  ) : (
    <FormattedText id='channel_intro.createdOn' defaultMessage='Created on {date}' {...line} />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  section: {gap: 4},
  note: {...typography('Body', 75), color: dimmedColor(theme)},
  text: {...typography('Body', 200), color: theme.centerChannelColor},
  status: {flexDirection: 'row', alignItems: 'center', gap: 8},
  statusText: {flexShrink: 1},
}));
