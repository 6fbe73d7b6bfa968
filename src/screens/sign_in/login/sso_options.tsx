import {defineMessage, type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {Button} from '@/components/button';
import {CachedImage} from '@/components/pictures/cached_image';
import type {SsoType} from '@/utils/login_options';

/** A kind of sign-on that the server has turned on, with the server's own name for it. */
type EnabledSso = {type: SsoType; text?: string};

type Props = {enabled: EnabledSso[]; ssoOnly: boolean; goToSso: (type: SsoType) => void};

const PROVIDERS: Record<SsoType, {name: MessageDescriptor; logo?: number}> = {
  SAML: {name: defineMessage({id: 'mobile.login_options.saml', defaultMessage: 'SAML'})},
  GITLAB: {
    name: defineMessage({id: 'mobile.login_options.gitlab', defaultMessage: 'GitLab'}),
    logo: require('../../../../assets/images/Icon_Gitlab.png'),
  },
  GOOGLE: {
    name: defineMessage({id: 'mobile.login_options.google', defaultMessage: 'Google'}),
    logo: require('../../../../assets/images/Icon_Google.png'),
  },
  OFFICE365: {
    name: defineMessage({id: 'mobile.login_options.entraid', defaultMessage: 'Entra ID'}),
    logo: require('../../../../assets/images/Icon_EntraID.png'),
  },
  OPENID: {
    name: defineMessage({id: 'mobile.login_options.openid', defaultMessage: 'Open ID'}),
    logo: require('../../../../assets/images/Icon_Openid.png'),
  },
};

export function SsoOptions({enabled, ssoOnly, goToSso}: Props) {
  const intl = useIntl();
  // A name of the server's own may need the whole width.
  const isRow = enabled.length === 2 && !ssoOnly && !enabled.some(({text}) => text);
  return (
    <View style={[styles.buttons, isRow && styles.row]}>
      {enabled.map(({type, text}) => {
        const {name, logo} = PROVIDERS[type];
        return (
          <Button
            key={type}
            size='lg'
            emphasis='secondary'
            text={text || intl.formatMessage(name)}
            iconName='lock'
            iconComponent={logo ? <CachedImage source={logo} cachePolicy='memory' style={styles.logo} /> : undefined}
            buttonContainerStyle={isRow && styles.half}
            onPress={() => goToSso(type)}
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: {gap: 8},
  row: {flexDirection: 'row'},
  half: {flex: 1},
  logo: {width: 18, height: 18, marginRight: 2},
});
