import type {BottomSheetFooterProps} from '@gorhom/bottom-sheet';
import {defineMessage, useIntl} from 'react-intl';
import {View} from 'react-native';

import {dismissAnnouncement} from '@/actions/local/system';
import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {SheetButtons} from '@/components/bottom_sheet/foot';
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

/** Shows the whole text of a banner in a sheet. */
export function openExpandedBanner(props: Props): void {
  bottomSheet(
    () => <ExpandedAnnouncementBanner {...props} />,
    (foot) => <AnnouncementButtons {...props} {...foot} />,
  );
}

function ExpandedAnnouncementBanner({bannerText, headingText}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const title = intl.formatMessage({id: 'mobile.announcement_banner.title', defaultMessage: 'Announcement'});
  return (
    <BottomSheetContent title={headingText ?? title}>
      <View style={styles.body}>
        <Markdown value={bannerText} baseTextStyle={styles.text} location={Screens.BOTTOM_SHEET} disableGallery />
      </View>
    </BottomSheetContent>
  );
}

function AnnouncementButtons({allowDismissal, bannerText, ...foot}: Props & BottomSheetFooterProps) {
  const intl = useIntl();
  const serverUrl = useServerUrl();

  async function dismissForGood() {
    await dismissAnnouncement(serverUrl, bannerText);
    await dismissBottomSheet();
  }

  return (
    <SheetButtons {...foot}>
      <Button
        size='lg'
        text={intl.formatMessage({id: 'announcment_banner.okay', defaultMessage: 'Okay'})}
        onPress={dismissBottomSheet}
      />
      {allowDismissal && (
        <Button size='lg' emphasis='link' text={intl.formatMessage(DISMISS_ANNOUNCEMENT)} onPress={dismissForGood} />
      )}
    </SheetButtons>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  body: {marginBottom: 12},
  text: {...typography('Body', 200), color: theme.centerChannelColor},
}));
