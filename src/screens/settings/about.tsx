import {defineMessages, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {FormattedText} from '@/components/formatted_text';
import {MenuDivider} from '@/components/menu/menu_divider';
import {SettingContainer} from '@/components/settings/container';
import {VeskMark} from '@/components/vesk_mark';
import {LocalConfig} from '@/constants/local_config';
import {useObserved} from '@/database/hooks';
import {observeConfig} from '@/database/queries/config';
import {useServer} from '@/database/server_context';
import {appInfo} from '@/platform/runtime';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {ClientConfig} from '@/types/config';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {onOpenLinkError, tryOpenURL} from '@/utils/url/open';

import {CopyInfoButton} from './copy_info_button';

const messages = defineMessages({
  app: {id: 'settings.about.app.version.title', defaultMessage: 'App Version:'},
  server: {id: 'settings.about.server.version.title', defaultMessage: 'Server Version:'},
  database: {id: 'settings.about.database.title', defaultMessage: 'Database:'},
  schema: {id: 'settings.about.database.schema.title', defaultMessage: 'Database Schema Version:'},
  copy: {id: 'settings.about.button.copyInfo', defaultMessage: 'Copy info'},
  serverNotice: {id: 'settings.notice_platform_link', defaultMessage: 'server'},
  mobileNotice: {id: 'settings.notice_mobile_link', defaultMessage: 'mobile apps'},
  hash: {id: 'about.hash', defaultMessage: 'Build Hash:'},
  secondHash: {id: 'about.second_hash', defaultMessage: 'Second Build Hash:'},
  date: {id: 'about.date', defaultMessage: 'Build Date:'},
});

export function About() {
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const config = useObserved(() => observeConfig(database), [database]) ?? {};
  return (
    <SettingContainer testID='about'>
      <View style={styles.head}>
        <VeskMark size={80} />
        <Text role='heading' style={styles.title}>
          {'VESK Chat'}
        </Text>
        <FormattedText
          id='about.tagline'
          defaultMessage='Modern communication from behind your firewall.'
          style={styles.tagline}
        />
      </View>
      <MenuDivider marginTop={20} marginBottom={20} />
      <Versions config={config} />
      <MenuDivider marginTop={20} marginBottom={20} />
      <SmallPrint config={config} />
    </SettingContainer>
  );
}

function Versions({config}: {config: ClientConfig}) {
  const {formatMessage} = useIntl();
  const styles = getStyles(useTheme());
  const {Version: version, BuildNumber: buildNumber} = config;
  const appVersion = formatMessage(
    {id: 'settings.about.app.version.value', defaultMessage: '{version} (Build {number})'},
    {version: appInfo.version, number: appInfo.build},
  );
  const versionWithBuild = formatMessage(
    {id: 'settings.about.server.version.value', defaultMessage: '{version} (Build {buildNumber})'},
    {version, buildNumber},
  );
  const lines = [
    {label: messages.app, value: appVersion},
    {label: messages.server, value: buildNumber === version ? version : versionWithBuild},
    {label: messages.database, value: config.SQLDriverName},
    {label: messages.schema, value: config.SchemaVersion},
  ].map(({label, value = ''}) => ({label: formatMessage(label), value}));
  return (
    <>
      {lines.map(({label, value}) => (
        <View key={label} style={styles.line}>
          <Text style={styles.label}>{label}</Text>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
      <CopyInfoButton
        label={formatMessage(messages.copy)}
        info={lines.map(({label, value}) => `${label} ${value}`).join('\n')}
      />
    </>
  );
}

function SmallPrint({config}: {config: ClientConfig}) {
  const styles = getStyles(useTheme());
  const currentYear = useNow((now) => new Date(now).getFullYear());
  const buildFacts = [
    {label: messages.hash, value: config.BuildHash},
    {label: messages.secondHash, value: config.BuildHashEnterprise},
    {label: messages.date, value: config.BuildDate},
  ].filter(({value}) => value);
  return (
    <View style={styles.smallPrint}>
      <FormattedText
        id='settings.about.copyright'
        defaultMessage='Copyright {currentYear} Tavrinelle. All rights reserved.'
        values={{currentYear}}
        style={styles.small}
      />
      <FormattedText
        id='settings.notice_text'
        defaultMessage='Tavrinelle is made possible by the open source software used in our {platform} and {mobile}.'
        values={{
          platform: <NoticeLink text={messages.serverNotice} url={LocalConfig.ServerNoticeURL} />,
          mobile: <NoticeLink text={messages.mobileNotice} url={LocalConfig.MobileNoticeURL} />,
        }}
        style={styles.small}
      />
      {buildFacts.map(({label, value}) => (
        <View key={label.id}>
          <FormattedText {...label} style={[styles.small, styles.smallLabel]} />
          <Text selectable style={styles.small}>
            {value}
          </Text>
        </View>
      ))}
    </View>
  );
}

function NoticeLink({text, url}: {text: {id: string; defaultMessage: string}; url: string}) {
  const intl = useIntl();
  const open = usePreventDoubleTap(() => tryOpenURL(url, () => onOpenLinkError(intl)));
  return <FormattedText {...text} onPress={open} style={getStyles(useTheme()).link} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  head: {alignItems: 'center', gap: 8, marginTop: 20},
  title: {...typography('Heading', 800, 'SemiBold'), color: theme.centerChannelColor},
  tagline: {
    ...typography('Heading', 400, 'Regular'),
    textAlign: 'center',
    color: dimmedColor(theme),
  },
  line: {flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, marginBottom: 4},
  label: {...typography('Body', 200, 'SemiBold'), color: theme.centerChannelColor},
  value: {...typography('Body', 200), flexShrink: 1, color: theme.centerChannelColor},
  smallPrint: {gap: 12, marginBottom: 20},
  small: {...typography('Body', 75), color: dimmedColor(theme)},
  smallLabel: typography('Body', 75, 'SemiBold'),
  link: {color: theme.linkColor},
}));
