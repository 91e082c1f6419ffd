/** Makes members of a service available on `owner`, for scripts. If a script replaces such a member on `owner`, the
 *  service's own member is replaced too, so the application also uses the replacement. */
export function shareMembers<Service extends object>(
  owner: object,
  service: Service,
  ...names: (keyof Service & string)[]
): void {
  for (const name of names)
    Object.defineProperty(owner, name, {
      configurable: true,
      enumerable: true,
      get() {
        const member = service[name];
        return typeof member === 'function' ? member.bind(service) : member;
      },
      set: (member) => void Reflect.set(service, name, member),
    });
}
