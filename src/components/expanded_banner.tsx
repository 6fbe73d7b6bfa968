import {BottomSheetScrollView} from '@gorhom/bottom-sheet';
import {defineMessage, useIntl} from 'react-intl';
import {View} from 'react-native';

import {dismissAnnouncement} from '@/actions/local/system';
import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {bottomSheetSnapPoint} from '@/components/bottom_sheet/sizes';
import {Button} from '@/components/button';
import {Markdown} from '@/components/markdown';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {bottomSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

type Props = {allowDismissal: boolean; bannerText: string; headingText?: string};

export const DISMISS_ANNOUNCEMENT = defineMessage({
  id: 'announcment_banner.dismiss',
  defaultMessage: 'Dismiss announcement',
});

const CONTENT_HEIGHT = 286;
const DISMISS_HEIGHT = 58;

/** Shows the whole text of a banner in a sheet. */
export function openExpandedBanner(props: Props): void {
  const height = bottomSheetSnapPoint(1, CONTENT_HEIGHT + (props.allowDismissal ? DISMISS_HEIGHT : 0));
  bottomSheet(() => <ExpandedAnnouncementBanner {...props} />, [1, height]);
}

function ExpandedAnnouncementBanner({allowDismissal, bannerText, headingText}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();

  async function dismissForGood() {
    await dismissAnnouncement(serverUrl, bannerText);
    await dismissBottomSheet();
  }

  return (
    <BottomSheetContent
      title={
        headingText ?? intl.formatMessage({id: 'mobile.announcement_banner.title', defaultMessage: 'Announcement'})
      }
    >
      <BottomSheetScrollView>
        <Markdown value={bannerText} baseTextStyle={styles.text} location={Screens.BOTTOM_SHEET} disableGallery />
      </BottomSheetScrollView>
      <View style={styles.buttons}>
        <Button
          theme={theme}
          size='lg'
          text={intl.formatMessage({id: 'announcment_banner.okay', defaultMessage: 'Okay'})}
          onPress={dismissBottomSheet}
        />
        {allowDismissal && (
          <Button
            theme={theme}
            size='lg'
            emphasis='link'
            text={intl.formatMessage(DISMISS_ANNOUNCEMENT)}
            onPress={dismissForGood}
          />
        )}
      </View>
    </BottomSheetContent>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  text: {...typography('Body', 200), color: theme.centerChannelColor},
  buttons: {gap: 10, marginVertical: 10},
}));
