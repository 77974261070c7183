/** A member of the sample organisation. Fields that an area adds are optional and stand in that area's file. */
export interface SampleMember {
  name: string
  email: string
  password: string
  first_name: string
  last_name: string
}

const member = (name: string, first_name: string, last_name: string): SampleMember =>
  ({ name, email: `${name}@sample.test`, password: 'Str0ng!pass', first_name, last_name })

export const sampleMembers = () => [
  member('ada', 'Ada', 'Fenwick'),
]
