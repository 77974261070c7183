/** A member that the signed-in person may act for; the person themself comes first. */
export interface KinfoldSwitchChoice {
  username: string
  /** "self", or the relation to the signed-in person. */
  relationship: string
  display_text: string
  id: number
  status: string
  age?: number
  invitee_date_of_birth?: string
  invitee_first_name?: string
  invitee_last_name?: string
  email?: string
  gender?: string
  gender_code?: string
  photo?: string
  relation_category?: string
  invite_id?: number
  kinfold_invitee_id?: number
  show_birthday_modal?: boolean
  invitee_switched?: boolean
}

/** A family member or friend, invited or established. */
export interface KinfoldMember {
  username: string | null
  first_name?: string
  last_name?: string
  email?: string
  profile_photo?: string
  photo?: string
  date_of_birth?: string
  age?: number
  invitee_first_name?: string
  invitee_last_name?: string
  invitee_email?: string
  invitee_date_of_birth?: string
  invitee_profile_photo?: string
  invite_id?: number
  is_invited?: boolean
  is_registered?: boolean
  parent_attestation_exists?: boolean
  inviter_status?: string
  /** The signed-in person has acted for them before. */
  invitee_switched?: boolean
  invitee_member_username?: string
  relationship?: string
  relationship_raw?: string
  subscriber_relation?: string
  subscriber_relation_raw?: string
  relation_category?: string
  status: string
  kinfold_id?: number
  is_adult?: boolean
  is_removable?: boolean
  is_editable?: boolean
  is_guardian?: boolean
  proxy_requested?: boolean
  /** Something about them needs the member's attention. */
  alert?: boolean
  /** Server section id to permission id. */
  permissions?: Record<string, number>
  invite_permissions?: Record<string, number>
  sensitive_data_access?: number
}
/** An unsent invitation, which the screens of Kinfold hand to each other. */
export type KinfoldInviteDraft = Omit<Partial<KinfoldMember>, 'relationship'> & {
  relationship?: KinfoldRelationshipChoice | string
  /** User name of the invited person, if they have an account. */
  related_member_username?: string
}

export interface KinfoldRelationshipChoice { id: string, display_text: string, category: string, category_display: string }
export interface KinfoldPermissionChoice { id: number, display_text?: string }
export interface KinfoldSectionChoice {
  id: number
  display_text: string
  /** By permission id: the sections that the permission depends on, each with the least permission needed there. */
  dependency?: Record<string, { id: number, permission: number, display_text: string }[]>
  sub_categories?: KinfoldSectionChoice[]
}
export interface KinfoldPermissionSet {
  has_complete_access: boolean
  notification_section_access: boolean
  normal_sections?: { section: number, permission: number }[]
}

export interface KinfoldActivity {
  id: number
  /** A value of `KINFOLD_ACTIVITY_CATEGORY`, or another one that needs no answer. */
  category: string
  text: string
  details: Partial<KinfoldMember> & {
    /** Id by which the activity is acknowledged. */
    id?: number
    profile_image?: string
    /** Token of an invitation. */
    token?: string
    can_invite?: boolean
    redirect_url?: string
  }
}
