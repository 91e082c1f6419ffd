import './node-global';
import './fast-powers';

// Version 6 of this package gets no security fixes after 1 March 2027. Its replacement is described in CONTRIBUTING,
// "Packages that wait".
export {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
  type ICognitoStorage,
  type UserData,
} from 'amazon-cognito-identity-js';
