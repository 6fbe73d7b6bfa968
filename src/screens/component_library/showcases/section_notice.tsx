import {SectionNotice} from '@/components/states/section_notice';
import {Screens} from '@/constants/screens';
import {showAlert} from '@/platform/alerts';

import {type Edited, useBooleanProp, useDropdownProp, useStringProp} from '../editors';
import {Showcase} from '../showcase';

const TAGS = Array.from({length: 10}, (_, index) => `tag${index + 1}`);

export function SectionNoticeComponentLibrary() {
  const title = useStringProp('title', 'Notice Title');
  const text = useStringProp('text', 'This is the notice text content with **markdown**.');
  const isDismissable = useBooleanProp('isDismissable');
  const squareCorners = useBooleanProp('squareCorners');
  const hasPrimary = useBooleanProp('hasPrimaryButton');
  const hasSecondary = useBooleanProp('hasSecondaryButton');
  const hasLink = useBooleanProp('hasLinkButton');
  const hasTags = useBooleanProp('hasTags');
  const type = useDropdownProp('type', 'info', ['info', 'success', 'danger', 'welcome', 'warning', 'hint']);
  return (
    <Showcase
      editors={[title, text, isDismissable, squareCorners, hasPrimary, hasSecondary, hasLink, hasTags, type]}
      varied={{type: type.value}}
      draw={(props) => (
        <SectionNotice
          {...props}
          title={title.value}
          text={text.value}
          isDismissable={isDismissable.value}
          onDismissClick={() => showAlert('Notice dismissed!')}
          squareCorners={squareCorners.value}
          primaryButton={buttonIf(hasPrimary, 'Primary')}
          secondaryButton={buttonIf(hasSecondary, 'Secondary')}
          linkButton={buttonIf(hasLink, 'Link')}
          tags={hasTags.value ? TAGS : undefined}
          location={Screens.COMPONENT_LIBRARY}
          testID='section-notice-example'
        />
      )}
    />
  );
}

function buttonIf(isWanted: Edited<boolean>, kind: string) {
  const onClick = () => showAlert(`Button pressed: ${kind.toLowerCase()}`);
  return isWanted.value ? {text: `${kind} Action`, onClick} : undefined;
}
