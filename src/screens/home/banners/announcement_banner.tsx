import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {dismissAnnouncement} from '@/actions/local/system';
import {DISMISS_ANNOUNCEMENT, openExpandedBanner} from '@/components/expanded_banner';
import {RemoveMarkdown} from '@/components/markdown/remove_markdown';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue, observeConfigValue} from '@/database/queries/config';
import {observeLastDismissedAnnouncement} from '@/database/queries/system';
import {asSystemText} from '@/database/queries/system_value';
import {useServer} from '@/database/server_context';

import {BarLine, CollapsingBar} from './collapsing_bar';

/** What the server's administrators have to say to everybody. */
export function AnnouncementBanner() {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => ({
      bannerEnabled: observeConfigBooleanValue(database, 'EnableBanner'),
      bannerText: observeConfigValue(database, 'BannerText'),
      bannerColor: observeConfigValue(database, 'BannerColor'),
      bannerTextColor: observeConfigValue(database, 'BannerTextColor'),
      allowDismissal: observeConfigBooleanValue(database, 'AllowBannerDismissal'),
      lastDismissed: observeLastDismissedAnnouncement(database),
    }),
    [database],
  );
  if (!stored) {
    return null;
  }

  const {bannerEnabled, bannerText = '', bannerColor, allowDismissal} = stored;
  const color = stored.bannerTextColor || '#000';
  const bannerDismissed = allowDismissal && stored.lastDismissed === asSystemText(bannerText);
  return (
    <CollapsingBar visible={bannerEnabled && !bannerDismissed && bannerText !== ''} color={bannerColor}>
      <TouchFeedback onPress={() => openExpandedBanner({allowDismissal, bannerText})} style={styles.line}>
        <BarLine icon='information-outline' color={color}>
          <RemoveMarkdown value={bannerText} baseStyle={{color}} />
        </BarLine>
      </TouchFeedback>
      {allowDismissal && (
        <TouchFeedback
          accessibilityLabel={intl.formatMessage(DISMISS_ANNOUNCEMENT)}
          onPress={() => dismissAnnouncement(serverUrl, bannerText)}
          style={styles.close}
        >
          <VimbraIcon name='close' size={18} color={color} style={styles.closeIcon} />
        </TouchFeedback>
      )}
    </CollapsingBar>
  );
}

const styles = StyleSheet.create({
  line: {flex: 1},
  close: {justifyContent: 'center', paddingHorizontal: 10},
  closeIcon: {opacity: 0.56},
});
